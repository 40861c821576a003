import type { Rules } from '../../net/rules';
import { levelRules } from './levels';

export const battleRules: Rules[] = [levelRules];
