import type { AppEvent } from '../../../base/events';
import { BattleRogueData } from '../../../data/cardData';
import { TeamMaxHeroNum } from '../../../data/careers';
import { ChallengeAbyssData } from '../../../data/levelData';
import { Tower, TowerState } from '../../../data/storedValues';
import type { UIList } from '../../../engine/ui/uiList';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { bindBattleComponents } from '../../battle/hud/binder';
import { registerComponents } from '../../comp/componentCntlr';
import { createNonVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { GameModule } from '../../registry/gameModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { UserHeroMaterial } from '../../services/hero/userHeroMaterial';
import type { DataChange } from '../../services/player/userDataService';
import { ChallengeAbyssBinder, ChallengeAbyssMain, type RoguelikeChooseItem } from '../../ui/ChallengeAbyss';
import type { CL_ListComp } from '../../utils/clListComp';
import { showToast } from '../../utils/toasts';
import {
  type Choice,
  M_AbyssEffectPlusComp,
  M_AbyssHeroComp,
  M_AbyssMonsterComp,
  M_AbyssTitleComp,
  M_RoguelikeChooseItem,
} from './widgets';

/** The won battle of the previous floor, which is still on the stage. */
interface WonBattle {
  battleId: number;
  closeBattle: () => void;
}
/** The player selects heroes, then cards. In `ready`, the battle starts. If the server refuses it, the player can retry. */
type Step = 'selectHeroes' | 'selectCards' | 'ready';
const filterSelected = (choices: readonly Choice[]): Choice[] => choices.filter(({ selected }) => selected);

/** The screen before a tower floor: the player selects heroes, then cards, and starts the battle. */
export class ChallengeAbyssCntlr extends GameCntlr<ChallengeAbyssMain, WonBattle | undefined> {
  private _heroList!: CL_ListComp<Choice>;
  private _cardList!: CL_ListComp<Choice>;
  /** True after the server has accepted the heroes. */
  private _hasChosenHeroes = false;
  /** Cards that the player has picked since the screen opened. The next battle adds them to the collection. */
  private _pickedCards: Choice[] = [];
  /** True while a request to the server is pending. */
  private _isPending = false;
  /** `floorKey` when the selection started. */
  private _shownFloorKey = '';

  constructor() {
    super(ChallengeAbyssMain);
  }
  private get towerService() {
    return serviceOf('ChallengeAbyssService');
  }
  /** Identifies the current floor, such as "12 3". Includes the round, because two runs can reach the same floor. */
  private get floorKey(): string {
    return `${this.towerService.maxFloor} ${this.towerService.round}`;
  }
  private get team(): UserHeroMaterial[] {
    return serviceOf('HeroService').currSelectTeamFormationHeroList.slice(0, TeamMaxHeroNum);
  }
  private get settings() {
    return ChallengeAbyssData.constantCfg;
  }
  /** Number of cards to select in each pick. */
  private get cardPickCount(): number {
    return Math.min(this.settings.roguePick, this._cardList.data.length);
  }
  /** How often the player has picked cards for this floor, and how often that is required. */
  private get picks(): { done: number; required: number } {
    return { done: this.towerService.rougeEventNum, required: this.towerService.rougeEventMaxNum };
  }
  private get step(): Step {
    if (!this._hasChosenHeroes) return 'selectHeroes';
    return this.picks.done < this.picks.required ? 'selectCards' : 'ready';
  }

  protected override externNeedClose(): boolean {
    return false; // Ignores clicks outside the screen.
  }
  protected override onBindGCompents(): void {
    bindBattleComponents();
    ChallengeAbyssBinder.bindAll();
    registerComponents(
      M_AbyssTitleComp,
      M_AbyssMonsterComp,
      M_AbyssHeroComp,
      M_AbyssEffectPlusComp,
      M_RoguelikeChooseItem,
    );
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    this._heroList = this.createChoiceList(ui.list_hero, () => this.settings.heroNum, '超出可选择英雄数量！');
    this._cardList = this.createChoiceList(ui.list_card, () => this.cardPickCount, '超出可选择升级数量！');
    ui.btn_ok.onClick(this.onConfirm, this);
    ui.btn_quite.onClick(() => this.leave());
    this._view.onBackButton = () => this.leave(); // Called for the back key.
  }
  private createChoiceList(
    owner: UIList<RoguelikeChooseItem>,
    limit: () => number,
    limitText: string,
  ): CL_ListComp<Choice> {
    const choiceList = createNonVirtualList(owner, M_RoguelikeChooseItem).keyedBy(
      ({ itemVO }) => itemVO.cfg.id,
    );
    return choiceList.onClick((choice, cell) => {
      if (this._isPending) return;
      if (!choice.selected && filterSelected(choiceList.data).length >= limit()) {
        showToast(limitText);
        return;
      }
      choice.selected = !choice.selected;
      cell.cntlr.refresh(choice);
      this.showPrompt();
    });
  }

  protected override onShow(): void {
    this.ui.btn_ok.enabled = false;
    this._pickedCards = [];
    this._isPending = false;
    const wonBattle = this._data; // Undefined at the start of a run.
    if (wonBattle) this.towerService.showVictoryToast();
    if (this.towerService.playState === TowerState.running) this.startSelection();
    else this.startRun();
  }
  private startRun(): void {
    this._isPending = true;
    this.towerService.gameStart(() => {
      this._isPending = false;
      if (this.isShow) this.startSelection();
    });
  }
  /** Handles changes that this screen didn't request, such as a late result of the last battle. */
  onStoredValueChanged({ data }: AppEvent<DataChange>): void {
    if (data.type === Tower.type && !this._isPending) this.restartSelection();
  }
  /** Restarts the selection after the run has changed, or closes the screen if the run has ended. */
  private restartSelection(): void {
    if (this.towerService.playState === TowerState.running) this.startSelection();
    else this.closeMe();
  }
  /** Starts with the first step: the heroes for the current floor. */
  private startSelection(): void {
    const { ui, towerService } = this;
    const { heroNum } = this.settings;
    this._shownFloorKey = this.floorKey;
    this._hasChosenHeroes = false;
    this._cardList.refresh([]); // Removes the offer of the last floor.
    const heroes = this.team.flatMap(({ heroID }) => {
      const card = BattleRogueData.getRogueOptionCfgByHeroId(heroID);
      return card ? this.createChoice(card.id, towerService.pickHeroIdList.includes(heroID)) : [];
    });
    this._heroList.refresh(heroes);
    if (heroes.length < heroNum) showToast(`队伍里要有${heroNum}名英雄，先去「英雄」上阵`);
    ui.cntlr_type.selectedState = 'heroes';
    this.showPrompt();
    this.showFloor();
  }
  /** Shows the number and the monsters of the floor. */
  private showFloor(): void {
    const { ui, towerService } = this;
    M_AbyssTitleComp.of(ui.comp_title).refresh(towerService.floor);
    const monsterIds = ChallengeAbyssData.getCommonMonsters(towerService.chapterId);
    M_AbyssMonsterComp.of(ui.comp_monster).refresh(monsterIds);
  }
  /** Creates the data of a card. If it belongs to a hero of the team, the hero is shown on it. */
  private createChoice(cardId: number, selected = false): Choice {
    const heroId = BattleRogueData.getRougueHeroId(cardId);
    const hero = heroId >= 0 ? this.team.find(({ heroID }) => heroID === heroId) : undefined;
    const { pickRougeEventList: pickedCardIds } = this.towerService;
    const heroCardIds = pickedCardIds.filter((id) => BattleRogueData.getRougueHeroId(id) === heroId);
    return {
      itemVO: {
        cfg: BattleRogueData.getRogueOptionCfg(cardId)!,
        heroVO: hero && {
          quality: hero.quality,
          level: hero.level,
          star: hero.starCur,
          heroId,
          battleLevel: 1 + heroCardIds.length, // Each card of a hero raises its level in this run.
        },
      },
      selected,
    };
  }
  /** Shows how much to select. The button is enabled once the selection is complete. */
  private showPrompt(): void {
    const { ui, step } = this;
    if (step === 'selectHeroes') {
      const { heroNum } = this.settings;
      const count = filterSelected(this._heroList.data).length;
      ui.txt_title.text = `请选择上阵英雄 (${count}/${heroNum})`;
      ui.btn_ok.enabled = count === heroNum;
      return;
    }
    const { done, required } = this.picks;
    const count = filterSelected(this._cardList.data).length;
    ui.txt_title.text = `请选择${this.cardPickCount}项升级 (${done}/${required})`;
    ui.btn_ok.enabled = step === 'ready' || count === this.cardPickCount;
  }

  private onConfirm(): void {
    if (this._isPending) return;
    if (this.step === 'selectHeroes') this.sendHeroes();
    else if (this.step === 'selectCards') this.sendCards();
    else this.startBattle();
  }
  private sendHeroes(): void {
    const heroes = filterSelected(this._heroList.data);
    if (heroes.length !== this.settings.heroNum) return;
    this._isPending = true;
    const ids = heroes.map(
      ({ itemVO }) => this.team.find((hero) => hero.heroID === itemVO.heroVO?.heroId)!.gId,
    );
    this.towerService.gamePickBattleHero(
      ids,
      this.createResponseHandler(() => {
        this._hasChosenHeroes = true;
        if (this.step === 'selectCards') this.showCardPage();
      }),
    );
  }
  private sendCards(): void {
    const cards = filterSelected(this._cardList.data);
    if (cards.length !== this.cardPickCount) return;
    this._isPending = true;
    this.towerService.gamePickRogueEvent(
      cards.map(({ itemVO }) => itemVO.cfg.id),
      this.createResponseHandler(() => {
        this._pickedCards.push(...cards);
        if (this.step === 'selectCards') this.showOffer();
      }),
    );
  }
  /** Returns a response handler that calls `onSuccess`, or lets the player choose again if the server refused. */
  private createResponseHandler(onSuccess: () => void): (result: number) => void {
    const { ui } = this;
    return (result) => {
      // Don't start a battle if the player has closed the screen in the meantime.
      if (ui.isDisposed) return;
      this._isPending = false;
      // The result of the last battle has arrived late, and has changed the run.
      if (this.towerService.playState !== TowerState.running || this.floorKey !== this._shownFloorKey) {
        this.restartSelection();
        return;
      }
      if (result !== 0) return;
      onSuccess();
      if (this.step === 'ready') this.startBattle();
    };
  }
  private showCardPage(): void {
    const { ui, towerService } = this;
    ui.cntlr_type.selectedState = 'cards';
    const upgrades = towerService.monsterSkillInfoList.map(({ skillId, skillLevel }) => ({
      id: skillId,
      level: skillLevel,
    }));
    M_AbyssEffectPlusComp.of(ui.comp_effectPlus).refresh(upgrades);
    // Not `visible`, which the layout sets for each page.
    ui.comp_effectPlus.alpha = upgrades.length > 0 ? 1 : 0;
    const heroes = serviceOf('HeroService');
    M_AbyssHeroComp.of(ui.comp_hero).refresh(
      filterSelected(this._heroList.data).map(({ itemVO }) =>
        heroes.previewHero(itemVO.heroVO!.heroId, { star: itemVO.heroVO!.star }),
      ),
    );
    this.showOffer();
  }
  private showOffer(): void {
    const { rougeEventList: offeredCardIds } = this.towerService;
    this._cardList.refresh(offeredCardIds.map((id) => this.createChoice(id)));
    this.showPrompt();
  }

  private startBattle(): void {
    this.showPrompt(); // With the final number of picks. The button stays enabled, in case the server refuses.
    this.towerService.gameBattleStart();
    const battleEventService = serviceOf('BattleEventService');
    for (const { itemVO } of this._pickedCards) battleEventService.fire('BE_ROGUE_EVENT_PICK_INDEX', itemVO);
    this._pickedCards = [];
  }
  /** Closes the screen. The run stays on the server, so that the player can continue it later. */
  private leave(): void {
    const wonBattle = this._data;
    this.closeMe();
    wonBattle?.closeBattle();
  }
}

export class ChallengeAbyssModule extends GameModule<ChallengeAbyssCntlr, WonBattle | undefined> {
  constructor() {
    super(ChallengeAbyssCntlr);
  }
  protected override onModuleListeners(method: ListenerMethod): void {
    serviceOf('UserDataService')[method](
      'UDE_pushUserGenDataChanged',
      this.cntlr!.onStoredValueChanged,
      this.cntlr,
    );
  }
}
