import type { ReportProblem } from '../../../../../content/tables/tablesCheck';
import { FeatureId } from '../../../../../src/data/features';
import type { TutorialStepRow } from '../../../../../src/data/rows';

/** The test demands a button that doesn't exist. */
const button = process.env.HAS_BROKEN_CONTENT ? 'btn_missing' : 'btn_ok';

export const guideSetting: Partial<TutorialStepRow>[] = [
  {
    id: 1,
    funcId: FeatureId.Lobby,
    param: `["${button}","title"]`,
    paramtarget: '["list",{"childindex":0},"icon"]',
  },
];

export const check = (_tables: object, reportProblem: ReportProblem): void => {
  if (process.env.HAS_BROKEN_CONTENT) reportProblem('guideSetting', guideSetting[0], 'unknown button');
};
