import type { Rules } from '../../net/rules';
import { cardRules } from './cards';
import { levelRules } from './levels';
import { resultRules } from './results';
import { towerRules } from './tower';

export const battleRules: Rules[] = [levelRules, resultRules, towerRules, cardRules];
