import { GemMergeModule, RoleGemModule } from './gemBag';
import { GemTipsModule } from './gemTip';
import { GemWashModule, RoleGemBookModule } from './gemWash';

export const gemModules = { RoleGemModule, GemMergeModule, GemTipsModule, GemWashModule, RoleGemBookModule };
