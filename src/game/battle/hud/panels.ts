// Information panel and pause panel.

import type { BonusItem } from '../../../base/bonus';
import { StatisticKind } from '../../../battle/rules/record/battleRecordPlugin';
import { BattleRogueData, CardKind } from '../../../data/cardData';
import { HeroCareer } from '../../../data/careers';
import { FeatureId } from '../../../data/features';
import type { CardRow } from '../../../data/rows';
import { STATE_CHANGED } from '../../../engine/ui/stateController';
import { PanelManager } from '../../../framework/panels/panelManager';
import type { VictoryRecord } from '../../../protocol/messages';
import { bindBadge } from '../../badges/badgeTree';
import { CC_ItemB } from '../../comp/common/items';
import { CC_MonsterBox } from '../../comp/common/skills';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { MonsterVo } from '../../comp/monsterVo';
import { VictoryRecordCntlr } from '../../comp/victoryRecord';
import { createVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import {
  BattleHelperMain,
  BattleMonsterItem,
  BattlePauseMain,
  type BattleRogueItem2,
  BattleRogueSkillItem,
  BattleStrategyItem,
} from '../../ui/BattleUI';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { highlightNumbers } from '../../utils/tableText';
import { B_BattleHurtItem, type CareerCards, type DamageStat, getDamageStats } from './statistics';

const BATTLE_RULES_ID = 10000;

/** Row for a monster, with its description. */
class MonsterItemCntlr extends ComponentCntlr<BattleMonsterItem, number> {
  protected override onRefresh(): void {
    const monster = new MonsterVo(this._data);
    if (!monster.basicCfg) return;
    this._ui.txt_name.text = monster.basicCfg.name;
    this._ui.txt_desc.text = `${monster.getMonsterDesc()}\n${monster.getMonsterDesc1()}`;
    CC_MonsterBox.of(this._ui.comp_monster).refresh(monster.basicCfg);
  }
}
export class B_BattleMonsterItem extends withCntlr(BattleMonsterItem, MonsterItemCntlr) {}

export class B_BattleStrategyItem extends withCntlr(BattleStrategyItem, VictoryRecordCntlr) {}

/** `job` of cards that aren't for a single career. */
const ALL_CAREERS = -1;
/** Names of the group icons, by career. Like those of cards, they are numbers. */
const CAREER_ICONS: Record<number, number> = {
  [ALL_CAREERS]: 410103,
  [HeroCareer.Sword]: 210101,
  [HeroCareer.Pike]: 220101,
  [HeroCareer.Archer]: 230101,
  [HeroCareer.Cavalry]: 240101,
  [HeroCareer.Sorcerer]: 250101,
};
const COLLAPSED_HEIGHT = 131;
const EXPANDED_HEIGHT = 347;

/** Cards for one career, which can be collapsed. */
class SkillGroupCntlr extends ComponentCntlr<BattleRogueSkillItem, CareerCards> {
  /** Called when the height changes, because the list must update its layout. */
  changeHHandler: (() => void) | null = null;
  /** Called when the player taps a card. */
  rogueClick: ((card: CardRow) => void) | null = null;
  private _cardList!: CL_ListComp<CardRow, BattleRogueItem2>;

  protected override onInited(): void {
    this._ui.loader_titleBg.url = ImagePathUtils.getFGuiBg('battle', 'JiNengDi');
    this._cardList = createVirtualList<CardRow, BattleRogueItem2>(this._ui.list, (card, row) => {
      row.txt_skillname.text = card.name;
      row.txt_skilldes.text = highlightNumbers(card.des);
    }).onClick((card) => this.rogueClick?.(card));
    this._ui.btn_skill.onClick(() => GameModuleMgr.me.openModule(FeatureId.BattleRogueSkill, this._data.job));
    this._ui.ctrl.on(STATE_CHANGED, () => {
      this.updateHeight();
      this.changeHHandler?.();
    });
  }
  protected override onRefresh(): void {
    const { job, cfgs } = this._data;
    const isSingleCareer = job !== ALL_CAREERS;
    this._ui.btn_skill.visible = isSingleCareer;
    bindBadge(this._ui.btn_skill.comp_redPoint, isSingleCareer ? 'BATTLE_ROGUE_SKILL' : null, job);
    this._ui.img_title.icon = ImagePathUtils.getCastleImg(`title_s_${job}`);
    const icon = CAREER_ICONS[job];
    this._ui.img_icon.icon = icon ? ImagePathUtils.getBattleRogueIcon(icon) : '';
    this._cardList.refresh(cfgs);
    // A single card is visible without expanding the group.
    this._ui.btn_up.visible = this._ui.btn_down.visible = cfgs.length > 1;
    this.updateHeight();
  }
  private updateHeight(): void {
    this._ui.height = this._ui.ctrl.selectedState === 'expanded' ? EXPANDED_HEIGHT : COLLAPSED_HEIGHT;
  }
  protected override onDispose(): void {
    this._cardList.dispose();
  }
}
export class B_BattleRogueSkillItem extends withCntlr(BattleRogueSkillItem, SkillGroupCntlr) {}

/** Sorts groups by career. Cards for all careers come last. */
const getSortKey = (job: number): number => (job === ALL_CAREERS ? Number.POSITIVE_INFINITY : job);

/** Information panel: monsters, damage statistics, cards, and records of other players. */
class InfoPanelCntlr extends ComponentCntlr<BattleHelperMain> {
  private _monsterList!: CL_ListComp<string, B_BattleMonsterItem>;
  private _damageList!: CL_ListComp<DamageStat, B_BattleHurtItem>;
  private _skillList!: CL_ListComp<CareerCards, B_BattleRogueSkillItem>;
  private _onClose: ((leavesBattle: boolean) => void) | null = null;

  protected override onInited(): void {
    this._monsterList = createVirtualList<string, B_BattleMonsterItem>(this._ui.list_monster, (id, row) =>
      row.cntlr.refresh(Number(id)),
    );
    this._damageList = createVirtualList(this._ui.list_hurt, B_BattleHurtItem);
    this._skillList = createVirtualList<CareerCards, B_BattleRogueSkillItem>(
      this._ui.list_skill,
      (group, row) => {
        row.cntlr.changeHHandler = () => this._ui.list_skill.refreshVirtualList();
        row.cntlr.refresh(group);
      },
    );
    this._ui.tab_ctrl.selectedState = 'monsters';
    const close = (): void => this._onClose?.(/* leavesBattle */ false);
    this._ui.comp_mask.onClick(close);
    this._ui.comp_panel.btn_close.onClick(close);
    this._ui.btn_help.onClick(() => GameModuleMgr.me.openModule(FeatureId.Rule, BATTLE_RULES_ID));
  }
  setCloseCB(callback: (leavesBattle: boolean) => void): void {
    this._onClose = callback;
  }
  setMonster(ids: string[]): void {
    this._monsterList.refresh(ids);
  }
  /** Shows the picked cards, grouped by career. Cards that only add or improve a hero are left out. */
  setRogueSkillData(pickedCardIds: Record<string, number[]>): void {
    const groups = Object.entries(pickedCardIds).map(([job, ids]): CareerCards => {
      const cards = ids
        .map((id) => BattleRogueData.getRogueOptionCfg(id))
        .filter((card) => card !== undefined);
      return { job: Number(job), cfgs: cards.filter((card) => Number(card.cardType) === CardKind.skill) };
    });
    groups.sort((a, b) => getSortKey(a.job) - getSortKey(b.job));
    this._ui.txt_empty.visible = groups.length === 0;
    this._skillList.refresh(groups);
  }
  setHeroStatData(records: ReadonlyMap<number, ReadonlyMap<number, number>>): void {
    const damages = [...records].map(([id, kinds]): [id: number, damage: number] => [
      id,
      kinds.get(StatisticKind.damage) ?? 0,
    ]);
    this._damageList.refresh(getDamageStats(damages));
  }
  /** Shows the fastest players who passed the level, and those with the weakest teams. */
  setStrategyData(isChapter: boolean, levelId: number): void {
    this._ui.btn_strategy.visible = isChapter;
    if (!isChapter) return;
    const showRecords = (fastestWins: VictoryRecord[], weakestTeams: VictoryRecord[]): void => {
      // The panel may have been closed while the records were loading.
      if (!this._ui || this._ui.isDisposed) return;
      B_BattleStrategyItem.of(this._ui.sp_strategy0).refresh(fastestWins);
      B_BattleStrategyItem.of(this._ui.sp_strategy1).refresh(weakestTeams);
    };
    serviceOf('LevelService').getMainPassStrategy(levelId, showRecords);
  }
  protected override onDispose(): void {
    for (const list of [this._monsterList, this._damageList, this._skillList]) list.dispose();
    this._onClose = null;
  }
}
export class B_BattleHelperMain extends withCntlr(BattleHelperMain, InfoPanelCntlr) {}

const TOWER_NAME = '深渊';
export const formatFloorName = (floor: number): string => `${TOWER_NAME}${floor}`;
/** Converts a name for the title font, whose letters are glyphs for whole words: "深渊12" becomes "a12f". */
export function toTitleGlyphs(name: string): string {
  if (name === '序章') return 'x';
  if (name.startsWith(TOWER_NAME)) return `a${name.slice(TOWER_NAME.length)}f`;
  return `i${name}l`;
}

/** Pause panel: rewards, damage statistics, cards, and the button to quit. */
class PauseCntlr extends ComponentCntlr<BattlePauseMain> {
  private _rewardList!: CL_ListComp<BonusItem>;
  private _onClose: ((leavesBattle: boolean) => void) | null = null;

  protected override onInited(): void {
    const ui = this._ui;
    const getBackground = (name: string): string => ImagePathUtils.getFGuiBg('battle', name);
    ui.loader_titleBg.url = getBackground('GuanQiaDi');
    ui.loader_xiaobiaoti.url = getBackground('XiaoBiaoTiDi');
    ui.loader_wenzidi.url = getBackground('WenZiDi01');
    ui.loader_wenzidi2.url = getBackground('WenZiDi02');
    this._rewardList = createVirtualList(ui.list_item, (item, cell) => CC_ItemB.of(cell).setBonusItem(item));
    ui.gu_rogue.visible = false;
    ui.btn_quit.onClick(() => this._onClose?.(/* leavesBattle */ true));
    for (const button of [ui.btn_goOn, ui.comp_mask, ui.comp_bg.btn_close])
      button.onClick(() => this._onClose?.(/* leavesBattle */ false));
    const togglePage = (page: 'damage' | 'skills'): void => {
      ui.ctrl_type.selectedState = ui.ctrl_type.selectedState === page ? 'reward' : page;
    };
    ui.btn_hurt.onClick(() => togglePage('damage'));
    ui.btn_skill.onClick(() => togglePage('skills'));
    // Unused so far: for the details of a card, which a tap closes.
    PanelManager.instance.addOverlay(ui.rogue.node, () => {
      ui.gu_rogue.visible = false;
    });
  }
  setCloseCB(callback: (leavesBattle: boolean) => void): void {
    this._onClose = callback;
  }
  setCopyName(name: string): void {
    this._ui.txt_copy.text = toTitleGlyphs(name);
  }
  setProgress(percent: number): void {
    this._ui.txt_progress.text = `已坚守${Math.min(percent, 100)}%`;
  }
  setReward(bonuses: BonusItem[]): void {
    this._rewardList.refresh(bonuses);
  }
  protected override onDispose(): void {
    this._rewardList.dispose();
  }
}
export class B_BattlePauseMain extends withCntlr(BattlePauseMain, PauseCntlr) {}
