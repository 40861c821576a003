import { EQUIP_SLOTS } from '../../../data/equipData';
import { FeatureId } from '../../../data/features';
import type { UIComponent } from '../../../engine/ui/uiComponent';
import { SIZE_CHANGED } from '../../../engine/ui/uiObject';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { bindBadge } from '../../badges/badgeTree';
import { CC_BodyEquip } from '../../comp/common/equips';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import { type Tab, TabHostCntlr } from '../../comp/tabHost';
import { heroTacticsService, showTacticSlot, type TacticsCell } from '../../comp/tacticsCells';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { GemEffectFilter } from '../../services/equip/gemService';
import { isUnlockedOrShowToast } from '../../services/moduleOpenService';
import { RoleRootBinder, RoleRootMain, type RoleTabButton } from '../../ui/RoleRoot';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainToast } from '../../utils/toasts';

const ROLE_TABS: Tab[] = [
  { moduleId: FeatureId.RoleEquip, red: 'ROLE_EQUIP' },
  { moduleId: FeatureId.Tactics, red: 'HERO_TACTICS' },
  { moduleId: FeatureId.RoleGem, red: 'ROLE_GEM' },
];
const TAB_TITLES: Record<number, string> = {
  [FeatureId.RoleEquip]: '装备',
  [FeatureId.Tactics]: '战术',
  [FeatureId.RoleGem]: '宝石',
};

/** The screen with the player's character, equipment and tactics, and the pages about them. */
export class RoleRootCntlr extends TabHostCntlr<RoleRootMain, RoleTabButton> {
  private _character!: HeroCharacter;
  /** Pages that are added to this screen. */
  private readonly _pageComponents = new Set<UIComponent>();

  constructor() {
    super(RoleRootMain);
  }
  protected override getLayerType(): string {
    return 'lobby';
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    RoleRootBinder.bindAll();
  }
  protected override get tabs() {
    return this.ui.list_tab;
  }
  /** Cells of the tactics, which are skills that the player triggers in battle. */
  private get tacticCells(): TacticsCell[] {
    const { sp_skill0, sp_skill1, sp_skill2 } = this.ui;
    return [sp_skill0, sp_skill1, sp_skill2];
  }

  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('role', 'rolebg', 'jpg');
    this._character = new HeroCharacter(ui.loader_avatar, ORIGINAL_SIZE);
    for (const [i, cell] of this.tacticCells.entries()) cell.onClick(() => this.openTactic(i));
    // "baoshi" means gem.
    ui.btn_baoshi.onClick(() => {
      if (isUnlockedOrShowToast(FeatureId.RoleGem))
        serviceOf('GemService').showRoleGemBook(GemEffectFilter.inserted);
    });
    // Always unlocked, because the feature table doesn't contain it.
    ui.btn_property.onClick(() => this.openModule(FeatureId.EquipProperty));
    ui.btn_skin.onClick(() => {
      if (isUnlockedOrShowToast(FeatureId.Fashion)) this.openModule(FeatureId.Fashion);
    });
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    this.ui[method](SIZE_CHANGED, this.resizePages, this);
  }
  override addChildUI(moduleId: FeatureId, ui: UIComponent): void {
    super.addChildUI(moduleId, ui);
    this._pageComponents.add(ui);
    this.resizePages();
  }
  override removeChildUI(moduleId: FeatureId, ui: UIComponent): void {
    this._pageComponents.delete(ui);
    super.removeChildUI(moduleId, ui);
  }
  /** Gives the pages half of the additional height on tall screens, so that more items are visible. */
  private resizePages(): void {
    const { height, designHeight } = this.ui;
    const additionalHeight = height - designHeight;
    for (const page of this._pageComponents) {
      page.height = page.designHeight + additionalHeight / 2;
      page.y = Math.round((height - page.height) / 2); // Centred.
    }
  }
  protected override onShow(): void {
    this.setTabs(ROLE_TABS);
    this.refreshEquip();
    this.refreshRoleSkin();
    this.updateBattleSkill();
  }
  protected override onHide(): void {
    this._character.clear();
    super.onHide();
    this._pageComponents.clear();
  }
  protected override renderTab({ moduleId, red: badgeName }: Tab, cell: RoleTabButton): void {
    cell.title = TAB_TITLES[moduleId];
    bindBadge(cell.comp_red, badgeName);
  }
  /** The first page is always open. */
  protected override canOpen(moduleId: FeatureId, index: number): boolean {
    return index === 0 || isUnlockedOrShowToast(moduleId);
  }

  refreshRoleSkin(): void {
    this._character.showFashion(serviceOf('UserDataService').useFashionId);
  }
  refreshEquip(): void {
    const equipService = serviceOf('EquipService');
    for (const slot of EQUIP_SLOTS)
      CC_BodyEquip.of(this.ui[`equip_${slot}`]).refresh(equipService.getBodyEquip(slot) ?? null);
  }
  updateBattleSkill(): void {
    const slots = heroTacticsService().battleTacticsList;
    this.tacticCells.forEach((cell, i) => {
      if (slots[i]) showTacticSlot(cell, slots[i]);
    });
  }
  private openTactic(index: number): void {
    const slot = heroTacticsService().battleTacticsList[index];
    if (slot?.unlock && slot.tacticsInfo) this.openModule(FeatureId.TacticsUpgrade, slot.tacticsInfo);
    else if (slot && !slot.unlock) showPlainToast(slot.unlockTips);
  }
}

export const RoleRootModule = screenModule(RoleRootCntlr, [
  ['UserDataService', 'CHANGE_Fashion', 'refreshRoleSkin'],
  ['GemService', 'Gem_UPDATA_INFO', 'refreshEquip'],
  ['EquipService', 'EQUIP_UPDATA_INFO', 'refreshEquip'],
  ['HeroTacticsService', 'HeroTactics_UPDATA_INFO', 'updateBattleSkill'],
]);
