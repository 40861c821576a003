import { reportError } from '../../../base/report';
import { FeatureId } from '../../../data/features';
import type { TutorialEvent, TutorialStepRow } from '../../../data/rows';
import { PlayerValues, Settings } from '../../../data/storedValues';
import { GenProtoSendHelper, ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { getGlobalGenData, getUserGenData } from '../../registry/serviceMgr';
import { createReplyHandler, type ResultCallback } from '../featureService';

/** The `guideType` of steps that show nothing. */
export const hasNull = 0;
// Each list contains the values of `guideType` for steps with a dialogue, a pointing hand, a highlighted area or a story.
export const hasDialog = [1, 3, 4];
export const hasFinger = [2, 3, 4];
export const hasLight = [2, 3, 4];
export const hasPlot = [5];
export const showsDialog = ({ guideType }: TutorialStepRow): boolean => hasDialog.includes(guideType);
export const showsHand = ({ guideType }: TutorialStepRow): boolean => hasFinger.includes(guideType);
export const showsStory = ({ guideType }: TutorialStepRow): boolean => hasPlot.includes(guideType);
/** `type` of steps that darken the rest of the screen, and block taps there. It is independent of `guideType`. */
const DARKENED_STEP = 1;
export const darkensScreen = ({ type }: TutorialStepRow): boolean => type === DARKENED_STEP;

/** Stores the player's progress in the tutorial: the last step of each group, as "group:step#group:step". */
export class GuideService extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] &
    Record<TutorialEvent, null> & { GUIDE_GOTO_STEP: { group: number; step: number } };
  /** Progress that was sent, but isn't confirmed yet. Further changes build on it. */
  private _pendingText: string | null = null;

  override getModuleId(): FeatureId {
    return FeatureId.Guide;
  }
  getGuideSetting(): string {
    return getUserGenData().get(Settings.tutorialProgress);
  }
  /** Returns the highest step that was reported to the server. */
  getGuideReportId(): number {
    return getGlobalGenData(PlayerValues.guideStep);
  }
  /** Returns the last step that the player has completed in a group, or -1 if he hasn't started it. */
  getGuideStep(groupId: number): number {
    return this.parseProgress().get(groupId) ?? -1;
  }
  /** Stores the progress in a group of the tutorial. Null deletes it. */
  setGuideStep(groupId: number, step: number | null, callback: ResultCallback = null): void {
    const stepsByGroup = this.parseProgress();
    if (step === null) stepsByGroup.delete(groupId);
    else stepsByGroup.set(groupId, step);
    const text = [...stepsByGroup]
      // Leaves out entries whose step couldn't be parsed.
      .filter(([, completedStep]) => Number.isFinite(completedStep))
      .map(([id, completedStep]) => `${id}:${completedStep}`)
      .join('#');
    if (text === this.currentText) callback?.(0);
    else this.saveProgress('setGuideStep error ', text, callback);
  }
  /** Replaces the whole progress, to skip the tutorial. */
  setGuideStepGm(text: string): void {
    this.saveProgress('setGuideStepGm error ', text, null);
  }
  /** Reports the highest reached step to the server. */
  report(stepId: number): void {
    if (stepId <= this.getGuideReportId()) return;
    console.log(`上报引导步骤：${stepId}`);
    ProtoSendHelper.instance.GuideFinish(stepId, createReplyHandler('GuideFinish error '));
  }

  private get currentText(): string {
    return this._pendingText ?? this.getGuideSetting();
  }
  /** Returns the last completed step of each group. */
  private parseProgress(): Map<number, number> {
    const stepsByGroup = new Map<number, number>();
    for (const entry of this.currentText.split('#').filter(Boolean)) {
      const [group, step] = entry.split(':').map(Number);
      // If a group is listed twice, its first entry counts.
      if (!stepsByGroup.has(group)) stepsByGroup.set(group, step);
    }
    return stepsByGroup;
  }
  private saveProgress(errorText: string, text: string, callback: ResultCallback): void {
    this._pendingText = text;
    GenProtoSendHelper.instance.GenUserChangeSettingItem(Settings.tutorialProgress.id, text, ({ result }) => {
      if (this._pendingText === text) this._pendingText = null;
      if (result !== 0) reportError(`${errorText}${result}`);
      callback?.(result);
    });
  }
}
