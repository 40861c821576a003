// Evens out the levels: battles tell how strong their monsters may be.

import fs from 'node:fs';
import path from 'node:path';
import { CAMP, campFor, FIRST_LEVELS } from '../../content/world/strength';
import { WORTH } from '../../content/world/worth';
import { MD5 } from '../../src/base/md5';
import { LevelData } from '../../src/data/levelData';
import { rowsOf } from '../../src/data/tables';
import { CONTENT } from '../content/paths';
import { inProcesses } from './processes';

const FILE = path.join(CONTENT, 'world/worth.ts');

/** Changes with who comes in the levels, how many, and what they are like. */
export function enemies(): string {
  const kinds = rowsOf('chapterDungeonSetting').map(({ id, bornMonster }) => [id, bornMonster]);
  const units = rowsOf('unitBasicSetting')
    .filter(({ id }) => kinds.some(([, unit]) => unit === id))
    .map(({ id, hp, atk, moveSpeed, atkRange, lockRange, type, skillId }) => [
      ...[id, hp, atk, moveSpeed, atkRange, lockRange, type, skillId],
    ]);
  return MD5.hex_md5(JSON.stringify([kinds, units, rowsOf('monsterBornTypeSetting')]));
}

/** Writes down what the battles say, and tells the camps that were needed. Each time comes closer to those wanted. */
export async function evenOut(runs: number, seed: number): Promise<string> {
  const levels = LevelData.getCopyList().slice(FIRST_LEVELS.length);
  const common = ['--worth', '--runs', String(runs), '--seed', String(seed)];
  const needed = await inProcesses<number>(levels.map(({ id }) => [...common, '--chapter', String(id)]));
  const told: string[] = [];
  const worth = levels.map(({ id }, i) => {
    const [camp] = needed[i];
    told.push(`level ${id}: camps ${camp.toFixed(0)}, wanted ${campFor(id).toFixed(0)}`);
    return `  ${id}: ${Number(((WORTH[id] ?? 1) * CAMP.growth ** (campFor(id) - camp)).toPrecision(3))},\n`;
  });
  const text = fs.readFileSync(FILE, 'utf8');
  fs.writeFileSync(
    FILE,
    text
      .replace(/MEASURED = '.*'/, `MEASURED = '${enemies()}'`)
      .replace(/(WORTH.* = \{\n).*\}/s, `$1${worth.join('')}}`),
  );
  return told.join('\n');
}
