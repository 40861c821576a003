import { BonusWrapper } from '../../../base/bonus';
import { HeroCareer } from '../../../data/careers';
import { HandbookData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { HeroData } from '../../../data/heroData';
import { Attr, PropNumberType } from '../../../data/props';
import { AttrData } from '../../../data/roleData';
import type { HandbookRewardRow } from '../../../data/rows';
import { PanelManager } from '../../../framework/panels/panelManager';
import { Ease, Tween } from '../../../framework/utils/tween';
import { formatAttributeShort } from '../../comp/attrText';
import { CC_HeroBox, CC_HeroTab } from '../../comp/common/heroes';
import { type AttrRecord, CC_AttrNum3, CC_PanelBg3, AttrNum3Icon as Icon } from '../../comp/common/panels';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import { heroService } from '../../services/hero/heroService';
import { HandbookAddStar, HandbookBinder, HandbookHeroCell, HandbookMain } from '../../ui/Handbook';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showToast } from '../../utils/toasts';

export const handbookService = () => serviceOf('HandbookService');

/** Returns the score that a reward requires, from the column `name`. Returns 0 before the first reward. */
export const getRequiredScore = (row: HandbookRewardRow | undefined): number => Number(row?.name ?? 0);

/** Returns rows with the attribute bonuses of all heroes. */
export const createBonusRows = (values: Record<number, number>, bright = true): AttrRecord[] =>
  [
    { attrName: '攻击加成', attrIcon: Icon.ATK, currValue: values[Attr.atkPercent] },
    { attrName: '生命加成', attrIcon: Icon.HP, currValue: values[Attr.hpPercent] },
  ]
    .filter(({ currValue }) => currValue > 0)
    .map((row) => ({ ...row, bright, numberType: PropNumberType.PER_MILLION }));

/**
 * Formats the bonuses of the next reward, ordered by type. Negative types, which aren't in the attribute table,
 * come last.
 */
function formatNextBonus({ propsAdd }: HandbookRewardRow): string {
  const values = new Map(
    AttrData.transformProps(propsAdd).map(({ propType, propValue }) => [propType, propValue]),
  );
  const sortKeyOf = (type: number): number => (type < 0 ? Number.MAX_SAFE_INTEGER + type : type);
  return [...values]
    .filter(([, value]) => value > 0)
    .sort(([a], [b]) => sortKeyOf(a) - sortKeyOf(b))
    .map(([type, value]) => {
      const { name, value: text } = formatAttributeShort(type, value);
      return `${name}${type < 0 ? '：' : '+'}${text}`;
    })
    .join(' ');
}

/** Duration and positions of the animated score. */
const SCORE_RISE_MS = 1300;
const SCORE_RISE_Y = { start: 103, end: 15 };

export class M_HandbookAddStar extends HandbookAddStar {
  /** Animates the score, which rises from the hero and fades out. */
  riseAndFade(): void {
    Tween.removeTweens(this);
    this.alpha = 1;
    this.y = SCORE_RISE_Y.start;
    Tween.get<HandbookAddStar>(this).to({ alpha: 0 }, SCORE_RISE_MS);
    Tween.get<HandbookAddStar>(this).to({ y: SCORE_RISE_Y.end }, SCORE_RISE_MS, Ease.sineInOut);
  }
  override dispose(): void {
    Tween.removeTweens(this);
    super.dispose();
  }
}

/** A hero in the handbook, with the score for its stars. */
class HeroCellCntlr extends ComponentCntlr<HandbookHeroCell, number> {
  private get hero() {
    return heroService().getHeroInfoById(this._data);
  }
  private get floatingScoreView(): M_HandbookAddStar {
    return this._ui.comp_star as M_HandbookAddStar;
  }
  protected override onRefresh(): void {
    const { _ui: ui, hero: ownHero } = this;
    const hero = ownHero ?? heroService().previewHero(this._data);
    if (!hero) return;
    ui.img_grayed.visible = ownHero === null;
    CC_HeroBox.of(ui.heroBox).hasClick = false;
    CC_HeroBox.of(ui.heroBox).refresh(hero);
    ui.loader_quality.url = ImagePathUtils.getHeroQualityBg(hero.quality);
    const score = `+${HandbookData.getScore(hero.quality)}`;
    ui.txt_num.text = score;
    this.floatingScoreView.txt_value.text = score;
    ui.comp_red.visible = handbookService().heroCanGetScore(this._data);
  }
  /** Called when the player taps the hero. Adds the score for its new stars. */
  claimScore(): void {
    const { floatingScoreView } = this;
    if (!this.hero) showToast('英雄未解锁');
    else if (!handbookService().heroCanGetScore(this._data)) showToast('提升英雄星级可领取微星值');
    else
      handbookService().reqHeroStarScore(this._data, () => {
        if (!floatingScoreView.isDisposed) floatingScoreView.riseAndFade();
      });
  }
}
export class M_HandbookHeroCell extends withCntlr(HandbookHeroCell, HeroCellCntlr) {}

/** The hero handbook. Each new star of a hero adds score, and the rewards for the score strengthen all heroes. */
export class HandbookCntlr extends PopupCntlr<HandbookMain> {
  private _career: number = HeroCareer.ALL;
  private _heroList!: CL_ListComp<number, M_HandbookHeroCell>;
  private _bonusList!: CL_ListComp<AttrRecord>;

  constructor() {
    super(HandbookMain, {
      binder: HandbookBinder,
      logic: [M_HandbookAddStar, M_HandbookHeroCell],
    });
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this.panel.bannerUrl = ImagePathUtils.getFGuiBg('hero', 'TuJianDi');
    this._heroList = createVirtualList(ui.list_target, M_HandbookHeroCell);
    this._heroList.onClick((_id, cell) => cell.cntlr.claimScore());
    this._bonusList = createVirtualList(ui.list_attr, CC_AttrNum3);
    ui.btn_reward.onClick(() => this.openModule(FeatureId.HandbookReward));
    for (const button of [ui.btn_get, ui.btn_get1, ui.btn_getGrayed, ui.btn_get1Grayed])
      button.onClick(this.onRewardClick, this);
    const close = (): void => {
      ui.attrCtrl.selectedState = 'closed';
    };
    CC_PanelBg3.of(ui.comp_panel).closeHandler = close;
    PanelManager.instance.addOverlay(ui.loader_bg.node, close);
  }
  protected override onShow(): void {
    this.ui.attrCtrl.selectedState = 'closed';
    const tabs = CC_HeroTab.of(this.ui.comp_career);
    tabs.cb = (career: number) => {
      this._career = career;
      this.refreshHeros();
    };
    tabs.selectCareer = HeroCareer.ALL;
    this.refreshScore();
  }
  refreshHandbook(): void {
    this.refreshHeros();
    this.refreshScore();
  }

  private refreshHeros(): void {
    const { heroMetarialIds: heroIds } = HeroData;
    const heroes = heroIds.map((id) => HeroData.getHeroCfg(id)).filter((row) => row !== undefined);
    const scoringCareers = new Set(
      heroes.filter(({ id }) => handbookService().heroCanGetScore(id)).map(({ heroType }) => heroType),
    );
    const tabs = CC_HeroTab.of(this.ui.comp_career);
    for (const career of Object.values(HeroCareer)) {
      const hasScore = career === HeroCareer.ALL ? scoringCareers.size > 0 : scoringCareers.has(career);
      tabs.setCareerRed(career, hasScore);
    }
    tabs.refresh();
    const displayedHeroes = heroes
      .filter(({ heroType }) => this._career === HeroCareer.ALL || heroType === this._career)
      .sort((a, b) => a.heroType - b.heroType || a.heroQuality - b.heroQuality || a.id - b.id);
    this._heroList.refresh(displayedHeroes.map(({ id }) => id));
  }

  refreshScore(): void {
    const { ui } = this;
    const { totalScore: total, rewardCfg: nextReward, handbookTeamAttrMap } = handbookService();
    ui.ctrl.selectedState = nextReward ? 'next' : 'complete';
    ui.txt_total.text = `${total}/${getRequiredScore(HandbookData.maxRewardCfg)}`;
    const bonuses = createBonusRows(handbookTeamAttrMap);
    this._bonusList.refresh(bonuses);
    ui.txt_empty.visible = bonuses.length === 0;
    if (!nextReward) return;
    const previousScore = getRequiredScore(HandbookData.getRewardCfg(nextReward.id - 1));
    const neededScore = getRequiredScore(nextReward);
    const isReached = total >= neededScore;
    // The progress only counts the score since the previous reward.
    const progress = Math.min(total, neededScore) - previousScore;
    const maxProgress = neededScore - previousScore;
    ui.bar_progress.max = maxProgress;
    ui.bar_progress.value = progress;
    ui.txt_progress.text = `${progress}/${maxProgress}`;
    ui.btn_get.visible = ui.btn_get1.visible = isReached;
    ui.btn_getGrayed.visible = ui.btn_get1Grayed.visible = !isReached;
    ui.btn_get1.title = '点击领取';
    ui.btn_get1Grayed.title = '暂未激活';
    ui.btn_get.comp_redPoint.visible = isReached;
    ui.txt_lack.text = `还差${Math.max(0, neededScore - total)}微星可获得奖励`;
    ui.txt_attr.text = `下一档:${formatNextBonus(nextReward)}`;
  }
  private onRewardClick(): void {
    const nextReward = handbookService().rewardCfg;
    if (!nextReward) return;
    if (handbookService().totalScore >= getRequiredScore(nextReward)) {
      handbookService().reqGetReward((_result, rewards) => {
        if (rewards) showAward(rewards);
      });
      return;
    }
    showToast('提升英雄星级可获得微星值解锁更多奖励');
    serviceOf('PreviewAwardService').showAward({
      target: this.ui.btn_getGrayed,
      awards: BonusWrapper.parseOrEmpty(nextReward.des),
    });
  }
}
export const HandbookModule = screenModule(HandbookCntlr, [
  ['HandbookService', 'HANDBOOK_REWARD_CHANGE', 'refreshScore'],
  ['HandbookService', 'HANDBOOK_SCORE_CHANGE', 'refreshHandbook'],
]);
