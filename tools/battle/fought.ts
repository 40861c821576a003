// What battles are made of, without its words and looks: when it changes, all that was weighed may have moved.

import { WORTH } from '../../content/world/worth';
import { MD5 } from '../../src/base/md5';
import { CardKind } from '../../src/data/levelData';
import type { TableName } from '../../src/data/rows';
import type { FightingContent } from './content';

/** Those that are read while somebody fights; with the hero to whom a row belongs. */
const TABLES: { [Name in TableName]?: null | ((row: any) => number) } = {
  unitBasicSetting: ({ id }) => id,
  unitAttributeStrengthenSetting: null,
  unitRepressionSetting: null,
  unitUnlockSetting: null,
  heroBasicSetting: ({ id }) => id,
  heroAttributeStarSetting: null,
  skillBase: ({ id }) => Math.floor(id / 10),
  skillBuff: null,
  fightSkillBasicSetting: null,
  rogueOptionSetting: ({ cardType, icon }) => (cardType === CardKind.skill ? 0 : Number(icon)),
  rogueSpecialRuleSetting: null,
  battlePtSetting: null,
  barrierConstantSetting: null,
  monsterBornTypeSetting: null,
  chapterDungeonSetting: null,
  constantSetting: null,
  monsterTowerBornTypeSetting: null,
  chapterTowerSetting: null,
  towerExtraSkill: null,
};
const WORDS = /^(name|des1?|describe|combineDescription|dialogue|icon|unitHead|avatar\w*|coeForce|\w*Cost)$/;
const LOOKS = /^battle_(playAnim|playSkillSound|addSpnAvatar|showAvatar|sceneShake)$/;

/** Whoever is new and hasn't been weighed changes nothing for the others. */
export function fought({ tables, scripts }: FightingContent): string {
  const isNew = (id: number): boolean =>
    !(id in WORTH.heroes) && tables.heroBasicSetting.some((hero) => (hero as { id: number }).id === id);
  const rows = Object.entries(TABLES).map(([name, ownerOf]) =>
    tables[name].filter((row) => !ownerOf || !isNew(ownerOf(row))),
  );
  const known = Object.entries(scripts).filter(([path]) => !isNew(Math.floor(Number(/\d+/.exec(path)) / 10)));
  return MD5.hex_md5(
    JSON.stringify([rows, known], function (this: { actionType?: string }, key, value) {
      return WORDS.test(key) || (key === 'actionData' && LOOKS.test(this.actionType ?? ''))
        ? undefined
        : value;
    }),
  );
}
