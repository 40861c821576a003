// Unused so far: for screens that show what a skill does, without a battle.

import { randInfo } from '../../base/randomUtil';
import { BattleModeFactory } from '../../battle/core/scene/battleCommands';
import type { BattleScene } from '../../battle/core/scene/battleScene';
import { ProcedureAction } from '../../battle/core/timeline/procedureAction';
import { TimelinePlayer } from '../../battle/core/timeline/timelinePlayer';
import { ENEMY, PLAYER } from '../../battle/define/camps';
import type { BattleEnterParam } from '../../battle/define/enterParam';
import { TimelineLibrary } from '../../battle/define/timelineLibrary';
import { ModeType } from '../../data/modeType';
import { Node } from '../../engine/display/node';
import { UserInfo } from '../../protocol/records/userInfo';
import { registerPreviewMode } from '../battle/previewMode';

const START = '_preview_';
const MIN_SEED = 1000;
const SEEDS = 3000;

/** Shows what the script of a skill, buff or effect does. */
export class TimelineAnimatorWrapper extends Node {
  private _scene: BattleScene | null = null;

  preview(path: string): void {
    this.leave();
    const config = TimelineLibrary.find(path);
    if (!config) return;
    registerPreviewMode();
    const scene = BattleModeFactory.buildBattleScene(ModeType.preview);
    this._scene = scene;
    const { battleModel, dispatcher } = scene;
    const player = TimelinePlayer.fromConfig(config, { _model_: battleModel, _dispatcher_: dispatcher });
    scene.on(
      'enterSceneSucc',
      ({ data }) => {
        if (!data.succ) return;
        const clock = battleModel.getModel('clockModel');
        dispatcher.on('CE_tickEvent', () => player.tick(clock.getDeltTime()), this);
        const start = player.getActionByTag(START);
        if (start instanceof ProcedureAction) player.runSafely(() => start.startProcedure());
      },
      this,
    );
    scene.enterBattle(this.enterParam());
  }
  private enterParam(): BattleEnterParam {
    return {
      modeType: ModeType.preview,
      battleId: 1,
      uiParent: this,
      campInfo: {
        [PLAYER]: {
          campId: PLAYER,
          teamId: PLAYER,
          nickname: 'left',
          userId: UserInfo.userUID,
          roleInfoList: [],
        },
        [ENEMY]: { campId: ENEMY, teamId: ENEMY, nickname: 'right', userId: 2000, roleInfoList: [] },
      },
      modeData: { chapterId: 1 },
      randInfo: randInfo(MIN_SEED + Math.floor(Math.random() * SEEDS)),
    };
  }
  private leave(): void {
    this._scene?.dispose();
    this._scene = null;
  }
  override destroy(): void {
    if (!this.destroyed) this.leave();
    super.destroy();
  }
}
