// What the code relies on in each package: ids, and the names of children, controllers and transitions.

import fs from 'node:fs';
import path from 'node:path';
import { CONTENT } from './paths';

export interface ContractComponent {
  id: string;
  base?: 'button' | 'progress';
  controllers?: string[];
  children?: string[];
  transitions?: string[];
}
export interface ContractPackage {
  id: string;
  components: Record<string, ContractComponent>;
}
export type Contract = Record<string, ContractPackage>;

export function readContract(): Contract {
  return JSON.parse(fs.readFileSync(path.join(CONTENT, 'contract.json'), 'utf8'));
}
