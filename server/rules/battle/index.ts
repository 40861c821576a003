import { cardRules } from './cards';
import { levelRules } from './levels';
import { resultRules } from './results';
import { towerRules } from './tower';

export const battleRules = { ...levelRules, ...resultRules, ...towerRules, ...cardRules };
