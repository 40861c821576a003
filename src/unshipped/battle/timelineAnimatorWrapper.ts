// For screens that demonstrate a skill without a battle.

import { randInfo } from '../../base/randomUtil';
import { BattleModeFactory } from '../../battle/core/scene/battleCommands';
import type { BattleScene } from '../../battle/core/scene/battleScene';
import { ProcedureAction } from '../../battle/core/timeline/procedureAction';
import { TimelinePlayer } from '../../battle/core/timeline/timelinePlayer';
import type { BattleConfig } from '../../battle/define/battleConfig';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../battle/define/camps';
import { TimelineLibrary } from '../../battle/define/timelineLibrary';
import { ModeType } from '../../data/modeType';
import { Node } from '../../engine/display/node';
import { UserInfo } from '../../protocol/records/userInfo';
import { registerPreviewMode } from './previewMode';

/** Tag of the action at which the preview of a script starts. */
const START_TAG = '_preview_';
const MIN_SEED = 1000;
const SEED_COUNT = 3000;

/** Plays the script of a skill, buff or effect in a battle of its own, which has no houses, waves and end. */
export class TimelineAnimatorWrapper extends Node {
  private _scene: BattleScene | null = null;

  preview(path: string): void {
    this.closeScene();
    const script = TimelineLibrary.find(path);
    if (!script) return;
    registerPreviewMode();
    const scene = BattleModeFactory.buildBattleScene(ModeType.preview);
    this._scene = scene;
    const { battleModel, dispatcher } = scene;
    const player = TimelinePlayer.fromScript(script, { _model_: battleModel, _dispatcher_: dispatcher });
    scene.on(
      'enterSceneSucc',
      ({ data }) => {
        if (!data.succ) return;
        const clock = battleModel.getModel('clockModel');
        dispatcher.on('CE_tickEvent', () => player.tick(clock.getDeltTime()), this);
        const start = player.getActionByTag(START_TAG);
        if (start instanceof ProcedureAction) player.runSafely(() => start.startProcedure());
      },
      this,
    );
    scene.enterBattle(this.createEnterParam());
  }
  /** Returns the parameters of an empty battle. Its IDs only have to be valid. */
  private createEnterParam(): BattleConfig {
    return {
      modeType: ModeType.preview,
      battleId: 1,
      uiParent: this,
      campInfo: {
        [PLAYER_CAMP]: {
          campId: PLAYER_CAMP,
          teamId: PLAYER_CAMP,
          nickname: 'left',
          userId: UserInfo.userUID,
          roleInfoList: [],
        },
        [ENEMY_CAMP]: {
          campId: ENEMY_CAMP,
          teamId: ENEMY_CAMP,
          nickname: 'right',
          userId: 2000,
          roleInfoList: [],
        },
      },
      modeData: { chapterId: 1 },
      randInfo: randInfo(MIN_SEED + Math.floor(Math.random() * SEED_COUNT)),
    };
  }
  private closeScene(): void {
    this._scene?.dispose();
    this._scene = null;
  }
  override destroy(): void {
    if (!this.destroyed) this.closeScene();
    super.destroy();
  }
}
