import { RoleRootModule } from '../role/roleRoot';
import { EquipPropertyModule, EquipRecycleModule, RoleEquipModule } from './bag';
import { BodyEquipTipsModule } from './bodyEquipTip';
import { EquipTipModule } from './equipTip';

export const equipModules = {
  RoleRootModule,
  RoleEquipModule,
  EquipPropertyModule,
  EquipRecycleModule,
  EquipTipModule,
  BodyEquipTipsModule,
};
