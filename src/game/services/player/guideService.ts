// How far the guide has led the player.

import type { FeatureId } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { Global, Settings } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import type { GuideEvent } from '../../../data/rows';
import { GenProtoSendHelper, ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { getGlobalGenData, getUserGenData } from '../../framework/serviceMgr';
import { onSuccess } from '../featureService';

/** The kinds of steps in the guide, by what they show. */
export const hasNull = 0;
export const hasDialog = [1, 3, 4];
export const hasFinger = [2, 3, 4];
export const hasLight = [2, 3, 4];
export const hasPlot = [5];

export class GuideService extends ServiceBaseWithReconnect {
  declare readonly fires: ServiceBaseWithReconnect['fires'] &
    Record<GuideEvent, null> & { GUIDE_GOTO_STEP: { group: number; step: number } };
  /** What was sent and isn't answered yet. The next change builds on it. */
  private _sent: string | null = null;

  override getModuleId(): FeatureId {
    return ModuleId.Guide;
  }
  getGuideSetting(): string {
    return getUserGenData().get(Settings.guide);
  }
  getGuideReportId(): number {
    return getGlobalGenData(Global.guideStep);
  }
  getGuideStep(guideId: number): number {
    const entry = this.entries().find(([id]) => id === guideId);
    return entry ? entry[1] : -1;
  }
  /** Notes how far the player has come in a group of the guide. Without a step the group is forgotten. */
  setGuideStep(
    guideId: number,
    step: number | null,
    callback: ((result: number) => void) | null = null,
  ): void {
    const entries = this.entries();
    const own = entries.find(([id]) => id === guideId);
    if (own) own[1] = step as number;
    else entries.push([guideId, step as number]);
    const text = entries
      .filter(([id, at]) => id !== null && at !== null && at !== undefined && Number.isFinite(at))
      .map((entry) => entry.join(':'))
      .join('#');
    if (text === (this._sent ?? this.getGuideSetting())) callback?.(0);
    else this.send('setGuideStep error ', text, callback);
  }
  setGuideStepGm(text: string): void {
    this.send('setGuideStepGm error ', text, null);
  }
  /** Tells the server the highest step that was reached. */
  report(stepId: number): void {
    if (stepId <= this.getGuideReportId()) return;
    console.log(`上报引导步骤：${stepId}`);
    ProtoSendHelper.instance.GuideFinish(stepId, onSuccess('GuideFinish error '));
  }

  private entries(): [number, number][] {
    return (this._sent ?? this.getGuideSetting())
      .split('#')
      .filter(Boolean)
      .map((entry) => entry.split(':').map(Number) as [number, number]);
  }
  private send(failure: string, text: string, callback: ((result: number) => void) | null): void {
    this._sent = text;
    GenProtoSendHelper.instance.GenUserChangeSettingItem(Settings.guide.id, text, ({ result }) => {
      if (this._sent === text) this._sent = null;
      if (result !== 0) reportError(`${failure}${result}`);
      callback?.(result);
    });
  }
}
