import { reportError } from '../../../base/report';
import { battleDebug } from '../../../battle/define/battleDebug';
import { Cheat } from '../../../data/cheats';
import { FeatureId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import { heroGrade, qualityNames } from '../../../data/qualities';
import type { CardRow, TableName } from '../../../data/rows';
import { rowsOf } from '../../../data/tables';
import { STATE_CHANGED } from '../../../engine/ui/stateController';
import type { UIButton } from '../../../engine/ui/uiButton';
import { SLIDER_CHANGED } from '../../../engine/ui/uiSlider';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { bindBattleComponents } from '../../battle/hud/binder';
import { B_BattleRoguelikeItem } from '../../battle/hud/offer';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { BattleInfo } from '../../services/battle/battleInfoMgr';
import { GuideMgr } from '../../tutorial/guideMgr';
import { GmBinder, GmMain, type GmRoguelikeItem } from '../../ui/Gm';
import type { CL_ListComp } from '../../utils/clListComp';
import { StringUtils } from '../../utils/stringUtils';
import { showPlainToast } from '../../utils/toasts';
import { startTestBattle } from './autoBattle';

const NO_DATA_TEXT = '数据错误,获取战斗数据失败!';

/** What a command applies to: a row of a table, or a stored battle. */
interface CommandTarget {
  id: number;
  name?: string;
  quality?: number;
}
interface GmCommand {
  name: string;
  /** Table whose rows can be selected. By default, these are the stored battles. */
  table?: TableName;
  send: (row: CommandTarget, count: number, panel: GmCntlr) => void;
}
/** Item of the menu on the left, which opens a list of commands. */
interface Menu {
  name: string;
  commands: GmCommand[];
}

/** Creates a command that gives the player an item of this type. */
const createGiveCommand = (name: string, type: number, table: TableName): GmCommand => ({
  name,
  table,
  send: ({ id }, count, panel) => panel.sendCheat(Cheat.GIVE, `${type}:${id}:${count}`),
});
/** Creates a command that starts a level. */
const createBattleCommand = (name: string, cheat: number): GmCommand => ({
  name,
  table: 'chapterSetting',
  send: ({ id }) => startTestBattle(id, cheat),
});
/** Commands for a stored battle. */
const BattleAgain = {
  AGAIN: {
    name: '复现',
    send: ({ id }, _count, panel) =>
      panel.findBattle(id, (battle) => {
        panel.closeMe();
        serviceOf('BattleEventService').replayBattle(battle);
      }),
  },
  VERIFY: {
    name: '校验',
    send: ({ id }, _count, panel) =>
      panel.findBattle(id, (battle) => {
        const isSame = serviceOf('BattleEventService').verifyBattle(battle);
        // Reports only success, because differences open their own dialog.
        if (isSame !== false) showPlainToast(isSame ? '校验通过' : NO_DATA_TEXT);
      }),
  },
} satisfies Record<string, GmCommand>;

const MENUS: Menu[] = [
  {
    name: '添加道具',
    commands: [
      createGiveCommand('货币', MaterialType.MONEY, 'basicCurrency'),
      createGiveCommand('道具', MaterialType.ITEM, 'basicItems'),
      createGiveCommand('宝箱', MaterialType.CHEST, 'randomItems'),
      createGiveCommand('头像', MaterialType.PROFILE_PICTURE, 'headItems'),
      createGiveCommand('头像框', MaterialType.PROFILE_FRAME, 'headFrameItems'),
      createGiveCommand('英雄', MaterialType.HERO, 'heroItems'),
      createGiveCommand('战技', MaterialType.TACTICS, 'fightSkillItems'),
      createGiveCommand('BUFF道具', MaterialType.BUFF, 'buffItems'),
      createGiveCommand('时装', MaterialType.FASHION, 'fashionSetting'),
      createGiveCommand('装备', MaterialType.EQUIP, 'equipItems'),
      createGiveCommand('宝石', MaterialType.GEM, 'gemItems'),
    ],
  },
  {
    name: '设置关卡',
    commands: [
      {
        name: '关卡',
        table: 'chapterSetting',
        send: ({ id }, _count, panel) => panel.sendCheat(Cheat.LEVEL, String(id)),
      },
    ],
  },
  {
    name: '调试引导',
    commands: [
      {
        name: '引导组',
        table: 'guidegroupSetting',
        send({ id }, _count, panel) {
          panel.closeMe();
          GuideMgr.me.guideGroup(id);
        },
      },
    ],
  },
  {
    name: '测试战斗',
    commands: [
      createBattleCommand('默认', Cheat.BATTLE),
      createBattleCommand('基础数据', Cheat.PLAIN_BATTLE),
    ],
  },
  {
    name: '重复战斗',
    commands: Object.values(BattleAgain),
  },
];

/** Makes a button show and change an option of battles. */
function bindSwitch(button: UIButton, option: 'isAutoCard' | 'recordFrame' | 'noSkill' | 'isShowId'): void {
  button.selected = battleDebug[option];
  button.onClick(() => {
    battleDebug[option] = button.selected;
  });
}

/** The developer panel: sends cheats to the server, and replays battles. */
export class GmCntlr extends PopupCntlr<GmMain> {
  private _menuList!: CL_ListComp<Menu, UIButton>;
  private _commandList!: CL_ListComp<GmCommand, UIButton>;
  private _targetList!: CL_ListComp<CommandTarget, UIButton>;
  private _cardList!: CL_ListComp<CardRow, GmRoguelikeItem>;

  constructor() {
    super(GmMain, { binder: GmBinder });
  }
  protected override onBindGCompents(): void {
    super.onBindGCompents();
    bindBattleComponents();
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    const showName = ({ name }: { name: string }, cell: UIButton): void => {
      cell.title = name;
    };
    this._menuList = createVirtualList<Menu, UIButton>(ui.list_serviceType, showName).refresh(MENUS);
    this._menuList.onClick(({ commands }) => {
      this._commandList.refresh(commands);
      this._commandList.selected(0);
    });
    this._commandList = createVirtualList<GmCommand, UIButton>(ui.list_itemType, showName);
    this._commandList.onClick(() => this.showTargets());
    this._targetList = createVirtualList<CommandTarget, UIButton>(
      ui.list_item,
      ({ id, name, quality = 0 }, cell) => {
        const label = name || String(id);
        const isHero = this._commandList.curData?.table === 'heroItems';
        cell.title = isHero ? `${label} · ${qualityNames[heroGrade(quality).quality]}` : label;
      },
    );
    this._targetList.onClick(({ id }) => {
      ui.txt_id.text = String(id);
    });
    ui.input_find.onChange(() => this.refreshSearch());
    // Accepts whole numbers, also negative ones.
    ui.input.onChange(() => {
      ui.input.text = ui.input.text.replace(/(?!^)-|[^\d-]/g, '');
    });
    ui.btn.onClick(this.onSend, this);
    // Despite its name, the button copies the ID of the selected row.
    ui.btn_battleId.onClick(() => StringUtils.copy(ui.txt_id.text));
    ui.btn_allHero.onClick(() => {
      const heroes = rowsOf('heroItems').map(({ id }) => `${MaterialType.HERO}:${id}:1`);
      this.sendCheat(
        Cheat.GIVE,
        heroes.join('#'),
        () => showPlainToast('所有英雄获取成功'),
        () => showPlainToast('所有英雄获取失败'),
      );
    });
    this.bindSwitches();
    this.bindCards();
    this.bindBattleData();
  }
  private bindSwitches(): void {
    const { ui } = this;
    bindSwitch(ui.autoCard.btn, 'isAutoCard');
    bindSwitch(ui.frameData.btn, 'recordFrame');
    bindSwitch(ui.skillData.btn, 'noSkill');
    bindSwitch(ui.showId.btn, 'isShowId');
    const { btn: aiSwitch } = ui.ai;
    aiSwitch.selected = battleDebug.isAI;
    aiSwitch.onClick(() => {
      battleDebug.isAI = battleDebug.isAutoCard = ui.autoCard.btn.selected = aiSwitch.selected;
    });
    ui.speedFight.value = battleDebug.maxScaleSpeed;
    ui.speedFight.on(SLIDER_CHANGED, () => {
      battleDebug.maxScaleSpeed = ui.speedFight.value;
    });
    ui.btn_autoBattle.onClick(() => {
      this.closeMe();
      this.openModule(FeatureId.AutoBattle);
    });
  }
  private bindCards(): void {
    const { ui } = this;
    this._cardList = createVirtualList<CardRow, GmRoguelikeItem>(ui.optionFight, (card, cell) => {
      B_BattleRoguelikeItem.of(cell.sp_item).refresh({ cfg: card, isSuggest: false });
      cell.selected = battleDebug.rogueIds.includes(card.id);
    });
    this._cardList.onClick(({ id }) => {
      const { rogueIds: pickedIds } = battleDebug;
      battleDebug.rogueIds = pickedIds.includes(id)
        ? pickedIds.filter((other) => other !== id)
        : [...pickedIds, id];
      this._cardList.refresh();
    });
    ui.btn_cancel.onClick(() => {
      battleDebug.rogueIds = [];
      this._cardList.refresh();
    });
    ui.ctrl.on(STATE_CHANGED, this.refreshSearch, this);
  }
  /** Exports a battle as text, and imports it on another device. */
  private bindBattleData(): void {
    const { cntrl_battleData, comp_battleData } = this.ui;
    const { txt_battle, txt_battleId, comp_mask, btn_getBattleData, btn_copyData, btn_useData } =
      comp_battleData;
    const battleEventService = serviceOf('BattleEventService');
    comp_mask.onClick(() => {
      cntrl_battleData.selectedState = 'closed';
    });
    btn_copyData.onClick(() => {
      txt_battle.text = battleEventService.battleData;
      StringUtils.copy(battleEventService.battleData);
    });
    btn_getBattleData.onClick(() => {
      const id = txt_battleId.text;
      if (id)
        this.fetchBattle(Number(id), (battle) => {
          txt_battle.text = JSON.stringify(battle);
          battleEventService.setBattleId(battle.battleId);
        });
    });
    btn_useData.onClick(() => {
      try {
        const battle: BattleInfo = JSON.parse(txt_battle.text);
        if (!battle.startParam) throw new Error(NO_DATA_TEXT);
        battleEventService.setBattleData(battle);
        battleEventService.setBattleId(battle.battleId);
        cntrl_battleData.selectedState = 'closed';
        this.showTargets();
      } catch {
        txt_battle.text = NO_DATA_TEXT;
      }
    });
  }
  protected override onShow(): void {
    this._menuList.selected(0);
  }
  private refreshSearch(): void {
    if (this.ui.ctrl.selectedState === 'commands') {
      this.showTargets();
      return;
    }
    const cards = rowsOf('rogueOptionSetting').filter(({ name }) => name.includes(this.searchText));
    this._cardList.refresh(cards);
  }
  private get searchText(): string {
    return this.ui.input_find.text;
  }
  /** Lists the possible targets of the selected command: rows of its table, or else recorded battles. */
  private showTargets(): void {
    const { ui } = this;
    const table = this._commandList.curData?.table;
    const rows: CommandTarget[] = table
      ? (rowsOf(table) as CommandTarget[])
      : serviceOf('BattleEventService').battleIdList.map((id) => ({ id }));
    // Row 0 of the level table isn't a level.
    this._targetList.refresh(
      rows.filter(({ id, name }) => id > 0 && `${id} ${name ?? ''}`.includes(this.searchText)),
    );
    ui.txt_id.text = '';
    if (this._targetList.data.length > 0) this._targetList.selected(0);
  }
  private onSend(): void {
    const row = this._targetList.curData;
    const count = Number.parseInt(this.ui.input.text, 10) || 1;
    if (row) this._commandList.curData?.send(row, count, this);
  }

  /** Passes a battle of this browser, or else of the server, which stores only the last one. */
  findBattle(id: number, callback: (battle: BattleInfo) => void): void {
    const battle = serviceOf('BattleEventService').getBattleInfo(id);
    if (battle?.ctrlInfo) callback(battle);
    else this.fetchBattle(id, callback);
  }
  private fetchBattle(battleId: number, callback: (battle: BattleInfo) => void): void {
    this.sendCheat(
      Cheat.LAST_BATTLE,
      String(battleId),
      (startParam, ctrlInfo) => callback({ battleId, startParam, ctrlInfo }),
      () => showPlainToast(NO_DATA_TEXT),
    );
  }

  /** Sends a cheat to the server. `onSuccess` receives the battle if the response contains one. */
  sendCheat(
    cheat: number,
    param: string,
    onSuccess: (startParam: string, ctrlInfo: string) => void = () => showPlainToast('完成'),
    onFailure?: () => void,
  ): void {
    ProtoSendHelper.instance.CheatOp(cheat, [param], ({ result, fightStartParam, fightEndParam }) => {
      if (result === 0) onSuccess(fightStartParam.getJsonStr() ?? '', fightEndParam.getJsonStr() ?? '');
      else {
        reportError(`CheatOp error${result}`);
        onFailure?.();
      }
    });
  }
}
export const GmModule = screenModule(GmCntlr);
