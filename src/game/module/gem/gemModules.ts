import { GemMergeModule, RoleGemModule } from './gemBag';
import { GemGobletModule } from './gemGoblet';
import { GemTipsModule } from './gemTip';
import { GemWashModule, RoleGemBookModule } from './gemWash';

export const gemModules = {
  GemGobletModule,
  RoleGemModule,
  GemMergeModule,
  GemTipsModule,
  GemWashModule,
  RoleGemBookModule,
};
