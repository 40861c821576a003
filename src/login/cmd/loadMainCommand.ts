import { AppSimpleCommand } from '../../base/commands';
import { BootTaskUtils, loadMainBuild } from '../../projectCore/config/bootTaskUtils';
import { BootTask, SingletonTaskUtils } from '../../projectCore/config/singletonTasks';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import { PlatformUtils } from '../../projectCore/platform/platformUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import type { BootContext } from './dataCommands';

SingletonTaskUtils.registerTask(BootTask.MAIN_SCRIPT, (done) => {
  // With fast boot, the code is loaded before the player has chosen a zone.
  const usesBuildA = PlatformUtils.useFastBoot() || ZoneUtils.usesBuildA();
  loadMainBuild(usesBuildA ? 'a' : 'b', done);
});

/** Starts the main code. */
export class LoadMainCommand extends AppSimpleCommand<BootContext> {
  override execute(): void {
    SingletonTaskUtils.doSingleTask(BootTask.MAIN_SCRIPT, () => this.runMain());
  }
  override getName(): string {
    return 'loginLoadMain';
  }
  runMain(): void {
    HostEnvironment.callFunc('funcLoginBootEnd');
    const MainEntry = BootTaskUtils.getMainCls()!;
    new MainEntry().main(this.content);
    // Only now, so that the login reports an error of the main code.
    this.success();
  }
}
