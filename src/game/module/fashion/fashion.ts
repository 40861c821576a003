import { FashionData } from '../../../data/featureData';
import { AttrData } from '../../../data/roleData';
import type { FashionRow } from '../../../data/rows';
import { Fashions } from '../../../data/storedValues';
import { CC_CostComp } from '../../comp/common/amounts';
import { CC_SkillComp } from '../../comp/common/skills';
import { registerComponents } from '../../comp/componentCntlr';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { FashionBinder, FashionCard, FashionMain } from '../../ui/Fashion';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';

export const userDataService = () => serviceOf('UserDataService');

type FashionState = FashionCard['cntrl_type']['selectedState'];
interface FashionItem {
  row: FashionRow;
  state: FashionState;
}
const stateOf = (id: number): FashionState => {
  if (!getUserGenData().get(Fashions.byId(id))) return 'notOwned';
  return userDataService().useFashionId === id ? 'equipped' : 'owned';
};

/** A costume in the list. */
export class M_FashionCard extends FashionCard {
  refresh({ row, state }: FashionItem): void {
    this.cntrl_type.selectedState = state;
    this.loader_bg.url = ImagePathUtils.getFGuiBg('fashion', `card_bg_${row.quality}`);
    this.loader_card.url = ImagePathUtils.getFashionItem(row.showIcon);
  }
}

/** The wardrobe with all costumes. */
export class FashionCntlr extends GameCntlr<FashionMain> {
  private _fashionList!: CL_ListComp<FashionItem, M_FashionCard>;
  private _character!: HeroCharacter;

  constructor() {
    super(FashionMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    FashionBinder.bindAll();
    registerComponents(M_FashionCard);
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.loader_bg.url = ImagePathUtils.getFGuiBg('fashion', 'bg', 'jpg');
    this._character = new HeroCharacter(ui.loader_role, ORIGINAL_SIZE);
    this._fashionList = createVirtualList(ui.gp_list, (fashion: FashionItem, card: M_FashionCard) =>
      card.refresh(fashion),
    );
    this._fashionList.onClick(() => this.showSelected());
    ui.btn_Left.onClick(() => this.navigate(-1));
    ui.btn_right.onClick(() => this.navigate(1));
    ui.btn_used.onClick(() => this.equip(this._fashionList.curData!.row.id));
    ui.btn_noUsed.onClick(() => this.equip(0)); // 0 takes the costume off.
  }
  protected override onShow(): void {
    this.refreshStates();
    const equippedIndex = this._fashionList.data.findLastIndex(({ state }) => state === 'equipped');
    this._fashionList.selected(Math.max(0, equippedIndex), /* scroll */ true);
  }
  protected override onHide(): void {
    this._character.clear();
  }

  private refreshStates(): void {
    this._fashionList.refresh(
      FashionData.fashionBasicSettings.map((row) => ({ row, state: stateOf(row.id) })),
    );
  }
  private navigate(offset: number): void {
    this._fashionList.selected(this._fashionList.selectedIndex + offset, /* scroll */ true);
  }
  private equip(id: number): void {
    userDataService().setUseFashionId(id, () => {
      if (!this.isShow) return;
      this.refreshStates();
      this.showSelected();
    });
  }
  private showSelected(): void {
    const { ui, _fashionList: list } = this;
    if (!list.curData) return;
    const { row, state } = list.curData;
    ui.cntrl_type.selectedState = state;
    ui.loader_name.url = ImagePathUtils.getFashionName(row.nameArt);
    this._character.showAvatar(row.avatar);
    const bonusText =
      AttrData.getAttrTxt(row.collectedAttribute) || FashionData.getFashionSetting(row.id)?.des;
    // The layout's variable `count` contains the whole text.
    ui.lbl_attr.setVar('count', bonusText ?? '').flushVars();
    CC_CostComp.of(ui.comp_cost).setCost(row.cost);
    ui.comp_cost.visible = row.cost !== '' && state === 'notOwned';
    CC_SkillComp.of(ui.comp_skill).refresh({ id: Number(row.skill) });
    // Everyone owns the first costume, but its skill is unlocked later, in battle.
    const isSkillUnlocked = serviceOf('HeroTacticsService').tacticsInfoMap[Number(row.skill)]?.unlock;
    if (isSkillUnlocked) ui.txt_skill.text = '技能已激活';
    else ui.txt_skill.text = state === 'notOwned' ? '解锁后获得技能' : '技能未解锁';
    ui.btn_Left.visible = list.selectedIndex > 0;
    ui.btn_right.visible = list.selectedIndex < list.data.length - 1;
  }
}
export const FashionModule = screenModule(FashionCntlr);
