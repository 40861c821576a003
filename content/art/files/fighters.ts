// Portraits and names of heroes and monsters, and icons of skills and cards.

import type { SvgImage } from '#screen/elements';
import { CardEffectType, CardKind } from '../../../src/data/cardData';
import { skillIcons, tacticIds } from '../../battle/icons';
import { portrait } from '../../characters/portrait';
import { rogueOptionSetting } from '../../tables/cards';
import { roleCharacters } from '../../world/characters';
import { heroes } from '../../world/heroes';
import { allMonsters } from '../../world/monsters';
import { emoji } from '../icons';
import { outlinedText } from '../outlinedText';
import { type SkillImageStyle, skillImage } from '../skills';
import { svgImage, transform } from '../svg';

const findCharacter = (avatar: string) => roleCharacters.find(({ id }) => id === avatar)!;

const portraits = heroes.flatMap(({ id, avatar, name }): SvgImage[] => [
  portrait(findCharacter(avatar), 100, `img/material/hero/${id}.png`),
  portrait(findCharacter(avatar), 34, `img/material/hero/small/${id}.png`),
  svgImage(200, 44, outlinedText(name, { size: 34 }), {
    topLeft: [-100, -22],
    file: `img/material/heroname/${id}.png`,
  }),
]);
const monsterPortraits = allMonsters.map(({ id, avatar }) =>
  portrait(findCharacter(avatar), 100, `img/material/monsterhead/${id}.png`),
);

/** Weapon and colours of skill icons by career. 0 is for skills of the house and the player. */
const CAREER_STYLES: SkillImageStyle[] = [
  { weapon: 'staff', glow: ['#fff6c0', '#ffb02e'], hasMagicRing: true },
  { weapon: 'sword', glow: ['#ffffff', '#ffd04a'] },
  { weapon: 'spear', glow: ['#ffffff', '#7ce8ff'] },
  { weapon: 'bow', glow: ['#f4ffd0', '#7fe05a'] },
  { weapon: 'lance', glow: ['#ffe9d0', '#ff8a3a'] },
  { weapon: 'staff', glow: ['#f6e6ff', '#a36bff'], hasMagicRing: true },
];
const ICON_SIZE = 100;
const createSmallIcon = (markup: string, file: string): SvgImage =>
  svgImage(ICON_SIZE, ICON_SIZE, transform(markup, { scale: 0.56 }), {
    topLeft: [-ICON_SIZE / 2, -ICON_SIZE / 2],
    file,
  });
type SkillIconStyle = Pick<SkillImageStyle, 'icon' | 'showsWeapon' | 'weaponCount' | 'badge'>;
const createSkillIcon = (career: number, style: SkillIconStyle, file: string): SvgImage =>
  createSmallIcon(skillImage({ ...CAREER_STYLES[career], ...style }), file);

/** Returns the emoji of a skill, or undefined for basic attacks, whose icon is a single weapon. */
const findSkillEmoji = (id: number): string | undefined => skillIcons.find((skill) => skill.id === id)?.icon;
const skills = skillIcons.map(({ id, career, icon }) =>
  createSkillIcon(career, { icon }, `img/skill/${id}.png`),
);
/** Tactics have a single large emoji, which is also recognizable on the small buttons of the battle UI. */
const tactics = skillIcons
  .filter(({ id }) => tacticIds.includes(id))
  .flatMap(({ id, icon }) =>
    ['img/fightskill', 'img/material/fightskill'].map((folder) =>
      createSmallIcon(emoji(icon!, 130, { outlineWidth: 4 }), `${folder}/${id}.png`),
    ),
  );
/** Question marks for empty slots. */
const placeholders = ['img/fightskill', 'img/material/fightskill', 'img/material/hero'].map((folder) =>
  createSmallIcon(emoji('red-question-mark', 120, { outlineWidth: 4 }), `${folder}/0.png`),
);

/** Returns the content of a card's icon, which depends on the card's first effect. */
const cardImageStyle = (id: number, effect: string): SkillIconStyle => {
  const [type, skillId] = effect.split(':').map(Number);
  if (type === CardEffectType.skill) return { icon: findSkillEmoji(skillId) };
  if (type === CardEffectType.skillLevel) return { icon: findSkillEmoji(skillId), badge: 'plus' };
  if (type === CardEffectType.dispatchNum) return { icon: 'postal-horn' };
  if (type === CardEffectType.dispatchTime) return { icon: 'stopwatch' };
  if (type === CardEffectType.attack) return { weaponCount: 3 };
  // Damage cards: number 1 is the first one of the tree, and number 10 the last one.
  const cardNumber = id % 100;
  if (cardNumber === 1) return { badge: 'plus' };
  if (cardNumber === 10) return { weaponCount: 3, badge: 'crown' };
  return { icon: 'flexed-biceps' };
};
/** The game loads card icons from "rougeimg", a misspelt "rogue". */
const cards = rogueOptionSetting
  .filter(({ cardType }) => cardType === CardKind.skill)
  .map(({ id, icon, job, effect }) =>
    createSkillIcon(job, { ...cardImageStyle(id, effect), showsWeapon: true }, `battle/rougeimg/${icon}.png`),
  );
/** Icons of card groups: the general group, then one for each career. `game/battle` uses these IDs. */
const cardGroupIcons = [410103, 210101, 220101, 230101, 240101, 250101].map((id, job) =>
  createSkillIcon(job, { icon: job === 0 ? 'star' : 'sparkles' }, `battle/rougeimg/${id}.png`),
);

export default [
  ...portraits,
  ...monsterPortraits,
  ...skills,
  ...tactics,
  ...placeholders,
  ...cards,
  ...cardGroupIcons,
];
