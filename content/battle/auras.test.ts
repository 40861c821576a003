import { beforeAll, expect, it } from 'vitest';
import { rowsOf } from '../../src/data/tables';
import { installBuiltContent } from '../../tools/battle/content';
import { play } from '../../tools/battle/play';
import { createLevelParam } from '../../tools/battle/simulatedPlayer';

const AURA_STAR = 7;

beforeAll(() => installBuiltContent());

it('each aura reaches all heroes of its career once, and no others', () => {
  const heroes = rowsOf('heroBasicSetting');
  const findHero = (matches: (hero: (typeof heroes)[number]) => boolean): number => heroes.find(matches)!.id;
  const auras = rowsOf('skillBase').filter(({ isShared }) => isShared === 1);
  const counts = auras.map(({ id, job }) => {
    const isOwner = ({ skillId }: { skillId: string }): boolean => skillId.includes(`:${id}`);
    const isOfCareer = ({ heroType }: { heroType: number }): boolean => String(heroType) === job;
    const team = [
      findHero((hero) => isOfCareer(hero) && isOwner(hero)),
      findHero((hero) => isOfCareer(hero) && !isOwner(hero)),
      findHero((hero) => !isOfCareer(hero)),
    ];
    let auraCounts: number[] = [];
    play(createLevelParam({ heroes: team, level: 20, star: AURA_STAR }, { level: 5, seed: 1 }), {
      maxTicks: 1,
      player: {
        act({ battleModel }) {
          const model = battleModel.getModel('heroModel');
          auraCounts = team.map(
            (hero) =>
              model
                .getHero(hero)!
                .skillInfoCntlr.getSkillInfoList()
                .filter(({ skillId }) => skillId === id).length,
          );
        },
      },
    });
    return [id, ...auraCounts];
  });
  expect(counts.length).toBeGreaterThan(0);
  expect(counts).toEqual(auras.map(({ id }) => [id, 1, 1, 0]));
});
