import { Attr } from '../../../data/props';
import { heroGrade } from '../../../data/qualities';
import { CC_HeroAvatarComp } from '../../comp/common/heroes';
import { type AttrRecord, CC_AttrNum3, AttrNum3Icon as Icon } from '../../comp/common/panels';
import { PopupCntlr } from '../../comp/popup';
import { SuccessTitle } from '../../comp/successEffects';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { heroService } from '../../services/hero/heroService';
import { HeroStarUpSuccBinder, HeroStarUpSuccMain } from '../../ui/HeroStarUpSucc';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { createAttributeRow } from './heroDetail';
import type { Hero } from './team';

const TITLE_DELAY_MS = 200;
/** Stars are larger than elsewhere, because this dialog is about them. */
const STAR_SCALE = 1.9;

const getAttributeRows = (hero: Hero | null): AttrRecord[] => [
  createAttributeRow(Icon.ATK, '攻击', Math.floor(hero?.attrMap[Attr.atk] ?? 0)),
  createAttributeRow(Icon.HP, '生命', Math.floor(hero?.attrMap[Attr.hp] ?? 0)),
];

const createAttributeList = (list: HeroStarUpSuccMain['list_left']): CL_ListComp<AttrRecord> =>
  createVirtualList(list, (row: AttrRecord, cell) => {
    CC_AttrNum3.of(cell).bgBarVisible = false;
    CC_AttrNum3.of(cell).refresh(row);
  });

/** Announces that a hero has got another star. */
export class HeroStarUpSuccCntlr extends PopupCntlr<HeroStarUpSuccMain, Hero> {
  private _previousAttributes!: CL_ListComp<AttrRecord>;
  private _newAttributes!: CL_ListComp<AttrRecord>;
  private _successTitle!: SuccessTitle;
  private _timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    super(HeroStarUpSuccMain, { binder: HeroStarUpSuccBinder });
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.ctrl.selectedState = 'star';
    // Shows only the hero's head, because the level would cover it.
    const { img_banner, lb_lv, comp_star } = ui.gp_role_ani;
    img_banner.visible = lb_lv.visible = false;
    comp_star.setScale(STAR_SCALE, STAR_SCALE);
    this._successTitle = new SuccessTitle(ui.gp_ani);
    ui.btn_close.onClick(this.closeMe, this);
    this._previousAttributes = createAttributeList(ui.list_left);
    this._newAttributes = createAttributeList(ui.list_right);
  }
  protected override onShow(): void {
    const { ui, _data: hero } = this;
    ui.hero_name.img_title.icon = ImagePathUtils.getHeroNameImg(hero.heroID);
    CC_HeroAvatarComp.of(ui.gp_role_ani).refresh(hero);
    // The hero has already gained the star, so the values before it are those of a preview.
    const previousHero = heroService().previewHero(hero.heroID, { star: hero.starCur - 1, gId: hero.gId });
    this._previousAttributes.refresh(getAttributeRows(previousHero));
    this._newAttributes.refresh(getAttributeRows(hero));
    this._timer = setTimeout(
      () => this._successTitle.play('shengxingchenggong', heroGrade(hero.quality).quality),
      TITLE_DELAY_MS,
    );
  }
  protected override onHide(): void {
    clearTimeout(this._timer);
    this._successTitle.clear();
  }
}
export const HeroStarUpSuccModule = screenModule(HeroStarUpSuccCntlr);
