// What the code relies on in each package: ids, and the names of children, controllers and transitions.

import fs from 'node:fs';
import path from 'node:path';
import { CONTENT } from './paths';
import { noteRead } from './trace';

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
  const file = path.join(CONTENT, 'contract.json');
  noteRead(file);
  return JSON.parse(fs.readFileSync(file, 'utf8'));
}
