import { FeatureId } from '../../../data/features';
import { LevelData } from '../../../data/levelData';
import { RankType } from '../../../data/social';
import { STATE_CHANGED } from '../../../engine/ui/stateController';
import { UserInfo } from '../../../protocol/records/userInfo';
import { CC_TopMoneyComp, DIAMOND_SLOT, GOLD_SLOT, STAMINA_SLOT } from '../../comp/common/amounts';
import { CC_PowerNum } from '../../comp/common/stars';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { showProfile } from '../../comp/playerCells';
import { getProfilePicture } from '../../comp/profilePicture';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { isFeatureUnlocked } from '../../services/moduleOpenService';
import type { RankInfo } from '../../services/social/rankService';
import { RankBinder, RankMain, RankPlayerComp } from '../../ui/Rank';
import type { CL_ListComp } from '../../utils/clListComp';
import { itemUrl } from '../../utils/itemUrl';

const MEDAL_STATES = ['first', 'second', 'third'] as const;

/** A player in a ranking. */
class RankedPlayerCntlr extends ComponentCntlr<RankPlayerComp, RankInfo> {
  /** True for the row with the rank of the player, below the list. */
  isMe = false;

  protected override onInited(): void {
    this._ui.onClick(() => {
      const uid = this._data?.userUID;
      if (uid && uid !== UserInfo.userUID) showProfile(uid);
    });
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    // `rankValue` is a level, a power or a floor, depending on the ranking.
    const { rank, rankType, rankValue, nickName, head, frame } = this._data;
    const hasMedal = rank >= 1 && rank <= MEDAL_STATES.length;
    const listState = hasMedal ? MEDAL_STATES[rank - 1] : 'other';
    ui.c1.selectedState = this.isMe ? 'own' : listState;
    ui.c2.selectedIndex = rankType - 1; // Rank types start at 1.
    ui.txt_name.text = nickName;
    ui.txt_rank.text = rank < 0 ? '--' : String(rank); // -1: not ranked.
    ui.txt_rank.visible = !hasMedal;
    ui.img_rank.visible = hasMedal;
    if (hasMedal) ui.img_rank.url = itemUrl(`Rank/JiangPai-${rank - 1}`);
    if (rankType === RankType.mainLevel)
      ui.txt_level.text = `关卡:${LevelData.getInfoById(rankValue)?.name ?? '--'}`;
    else if (rankType === RankType.power) CC_PowerNum.of(ui.comp_power).refresh(rankValue);
    else ui.txt_layer.text = `层数：第${rankValue}层`;
    const { headPath, headFramePath } = getProfilePicture({ headPortrait: head, headPortraitFrame: frame });
    ui.img_head.url = headPath;
    ui.img_headF.url = headFramePath;
  }
}
class M_RankPlayerComp extends withCntlr(RankPlayerComp, RankedPlayerCntlr) {}

/** The rankings by level, power, and floor of the tower. */
export class RankCntlr extends GameCntlr<RankMain, number> {
  private _tabs!: CL_ListComp<number>;
  private _playerList!: CL_ListComp<RankInfo, M_RankPlayerComp>;

  constructor() {
    super(RankMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBindGCompents(): void {
    RankBinder.bindAll();
    registerComponents(M_RankPlayerComp);
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    this._playerList = createVirtualList(ui.list_rank, M_RankPlayerComp);
    this._tabs = createVirtualList(ui.list_tab, (type: number, cell) => {
      cell.icon = itemUrl(`Rank/rank_type_${type}`);
    });
    this._tabs.onClick((type) => {
      ui.c1.selectedIndex = type - 1; // Rank types start at 1.
    });
    M_RankPlayerComp.of(ui.comp_self).isMe = true;
    ui.btn_close.onClick(this.closeMe, this);
    ui.c1.on(STATE_CHANGED, this.refreshView, this);
  }
  protected override onShow(): void {
    // Only players who have unlocked the tower see its ranking.
    const types: number[] = [RankType.mainLevel, RankType.power];
    if (isFeatureUnlocked(FeatureId.ChallengeAbyss)) types.push(RankType.tower);
    this._tabs.refresh(types);
    this._tabs.selected(Math.max(0, types.indexOf(this._data ?? RankType.mainLevel)));
    const moneyBar = CC_TopMoneyComp.of(this.ui.money_comp);
    moneyBar.moduleId = FeatureId.Rank;
    moneyBar.topInfo = [STAMINA_SLOT, GOLD_SLOT, DIAMOND_SLOT];
    this.refreshView();
  }
  refreshView(): void {
    const service = serviceOf('RankService');
    const type = this.ui.c1.selectedIndex + 1; // Rank types start at 1.
    const players = service.getRankList(type);
    this._playerList.refresh(players);
    this.ui.txt_empty.visible = players.length === 0;
    this.ui.list_rank.scrollPane?.scrollToTop();
    M_RankPlayerComp.of(this.ui.comp_self).refresh(service.getMyRankInfo(type));
  }
}
export const RankModule = screenModule(RankCntlr);
