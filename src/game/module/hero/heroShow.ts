import { Attr } from '../../../data/props';
import { heroGrade } from '../../../data/qualities';
import type { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { CC_HeroComp0 } from '../../comp/common/heroes';
import { type AttrRecord, CC_AttrNum3, AttrNum3Icon as Icon } from '../../comp/common/panels';
import { addGlow, addRotatingGlow } from '../../comp/glowEffects';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import { playRewardSound } from '../../comp/successEffects';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import { heroService } from '../../services/hero/heroService';
import type { HeroMaterial } from '../../services/hero/userHeroMaterial';
import { HeroShowBinder, HeroShowMain } from '../../ui/HeroShow';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';
import { createAttributeRow } from './heroDetail';

/** Presents new heroes, one after another. */
export class HeroShowCntlr extends GameCntlr<HeroShowMain, HeroMaterial[]> {
  private _attributeList!: CL_ListComp<AttrRecord>;
  private _character!: HeroCharacter;
  private _glows: AnimAvatarWrapper[] = [];
  private _nextIndex = 0;

  constructor() {
    super(HeroShowMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBindGCompents(): void {
    HeroShowBinder.bindAll();
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.ver_ctrl.selectedState = 'new';
    ui.img_bg.icon = ImagePathUtils.getFGuiBg('lottery', 'HuoDeDi');
    ui.img_bg.onClick(this.showNextHero, this);
    this._character = new HeroCharacter(ui.gp_hero, ORIGINAL_SIZE);
    this._attributeList = createVirtualList(ui.list_attr, CC_AttrNum3);
    this._glows = [
      addGlow(ui.gp_role2, { folder: 'Xinyingxiong_baoguang', file: 'xinyingxiong_bao', clip: 'baoguang' }),
      addRotatingGlow(ui.gp_role3),
    ];
  }
  protected override onShow(): void {
    this._nextIndex = 0;
    this.showNextHero();
  }
  protected override onHide(): void {
    this._character.clear();
    // `onBuildComplete` recreates the glows each time the screen opens.
    for (const glow of this._glows) glow.destroy();
    this._glows = [];
  }

  private showNextHero(): void {
    const material = this._data?.[this._nextIndex];
    this._nextIndex++;
    const hero = material && heroService().previewHero(material.defineData.heroID);
    if (!hero) {
      this.closeMe();
      return;
    }
    const { ui } = this;
    const time = `${hero.dispatchTime}S`;
    ui.img_banner.icon = ImagePathUtils.getBannercImg(hero.quality);
    ui.img_job.icon = ImagePathUtils.getJobImg(hero.career);
    ui.img_q.icon = itemUrl(`HeroShow/q_${hero.quality}`);
    ui.img_name.icon = ImagePathUtils.getHeroNameImg(hero.heroID);
    // These four are only visible in the old layout, which `ver_ctrl` can select.
    CC_HeroComp0.of(ui.comp_info0).refresh(`生命：${hero.hp}`);
    CC_HeroComp0.of(ui.comp_info1).refresh(`攻击：${hero.atk}`);
    CC_HeroComp0.of(ui.comp_info2).refresh(`出兵数量：${hero.basicCfg?.dispatchNum ?? 0}`);
    CC_HeroComp0.of(ui.comp_info3).refresh(`出兵时间：${time}`);
    this._attributeList.refresh([
      createAttributeRow(Icon.ATK, '攻击', Math.floor(hero.attrMap[Attr.atk] ?? 0)),
      createAttributeRow(Icon.HP, '生命', Math.floor(hero.attrMap[Attr.hp] ?? 0)),
      createAttributeRow(Icon.LEVEL, '当前等级', hero.level),
      createAttributeRow(Icon.GAP_TIME, '出兵时间', time),
    ]);
    this._character.showAvatar(hero.avatarPath);
    playRewardSound(heroGrade(hero.quality).quality);
  }
}
export const HeroShowModule = screenModule(HeroShowCntlr);
