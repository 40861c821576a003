import type { Rules } from '../../net/rules';
import { levelRules } from './levels';
import { resultRules } from './results';

export const battleRules: Rules[] = [levelRules, resultRules];
