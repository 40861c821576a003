// Another player in a list: face, name, strength.

import { Loader, Text, Use } from '#screen/elements';
import { Card } from '../../kit/parts';
import { style } from '../../kit/text';

export const PERSON: [number, number] = [512, 118];

export const person = [
  <Loader name="loader_bg" size={[1, 1]} visible={false} />,
  <Card at={[0, 0]} size={[PERSON[0], PERSON[1] - 6]} />,
  <Use name="comp_head" is="Common/C_HeadFrameComp" at={[16, 12]} />,
  <Loader name="loader_gender" at={[112, 14]} size={[1, 1]} visible={false} />,
  <Text
    name="txt_name"
    {...style.attribute}
    fontSize={23}
    at={[116, 14]}
    size={[200, 36]}
    autoSize="shrink"
  />,
  <Use name="comp_power" is="Common/C_PowerNum" at={[114, 58]} />,
];
