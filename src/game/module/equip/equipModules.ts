import { EquipPropertyModule, EquipRecycleModule, RoleEquipModule } from './bag';
import { BodyEquipTipsModule } from './bodyEquipTip';
import { EquipTipModule } from './equipTip';

export const equipModules = {
  RoleEquipModule,
  EquipPropertyModule,
  EquipRecycleModule,
  EquipTipModule,
  BodyEquipTipsModule,
};
