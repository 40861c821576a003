// What battles are made of, without its words and looks: when it changes, all that was weighed may have moved.

import { MD5 } from '../../src/base/md5';
import type { TableName } from '../../src/data/rows';
import type { FightingContent } from './content';

/** Those that are read while somebody fights. */
const TABLES: TableName[] = [
  'unitBasicSetting',
  'unitAttributeStrengthenSetting',
  'unitRepressionSetting',
  'unitUnlockSetting',
  'heroBasicSetting',
  'heroAttributeStarSetting',
  'skillBase',
  'skillBuff',
  'fightSkillBasicSetting',
  'rogueOptionSetting',
  'rogueSpecialRuleSetting',
  'battlePtSetting',
  'barrierConstantSetting',
  'monsterBornTypeSetting',
  'chapterDungeonSetting',
  'constantSetting',
  'monsterTowerBornTypeSetting',
  'chapterTowerSetting',
  'towerExtraSkill',
];
const WORDS = /^(name|des1?|describe|combineDescription|dialogue|icon|unitHead|avatar\w*|coeForce|\w*Cost)$/;
const LOOKS = /^battle_(playAnim|playSkillSound|addSpnAvatar|showAvatar|sceneShake)$/;

export const fought = ({ tables, scripts }: FightingContent): string =>
  MD5.hex_md5(
    JSON.stringify(
      [TABLES.map((name) => tables[name]), scripts],
      function (this: { actionType?: string }, key, value) {
        return WORDS.test(key) || (key === 'actionData' && LOOKS.test(this.actionType ?? ''))
          ? undefined
          : value;
      },
    ),
  );
