import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import { reportError } from '../../base/report';
import { startStage } from '../../engine/start';
import { AssetManager } from '../../framework/assets/assetManager';
import { LayerManager } from '../../framework/panels/layerManager';
import { AppEnvironment, callPageHook, HostEnvironment } from './environment';
import { ResVersionManager } from './resVersionManager';
import { ServiceContainer } from './serviceContainer';
import { type ResourceList, UIResHelper } from './uiResHelper';

type InitFunc = (resolve: () => void) => void;
interface InitEntry {
  initFunc: InitFunc;
  order: number;
}

interface Starter {
  setup(done: () => void, failed: (error: unknown) => void): void;
}
interface ApplicationEntry {
  main(): void;
}

/** Runs the starter, then the application. */
export const EngineStarer = {
  start(
    starter: Starter,
    entry: ApplicationEntry,
    failed: (error: unknown) => void = (error) => reportError("engine can't start", error),
  ): void {
    starter.setup(() => entry.main(), failed);
  },
};

const DEFAULT_RESOURCE_LIST = 'resource/default.res.json';

/** Starts the client: resource versions, registered init functions, the stage, and the application. */
export class Engine2DStarter implements Starter {
  /** Functions of the application and the host page, which run before the stage exists. */
  static _initFuncList: InitEntry[] = [];
  static _afterInitFuncList: InitEntry[] = [];
  static loadDefaultResData = true;

  constructor(
    readonly designWidth: number,
    readonly designHeight: number,
    frameRate = 60,
  ) {
    AppEnvironment.STAGE_DESIGN_WIDTH = designWidth;
    AppEnvironment.STAGE_DESIGN_HEIGHT = designHeight;
    AppEnvironment.FRAME_RATE = frameRate;
  }

  static registerInitFunc(initFunc: InitFunc, order: number): void {
    Engine2DStarter._initFuncList.push({ initFunc, order });
  }
  static registerAfterInitFunc(initFunc: InitFunc, order: number): void {
    Engine2DStarter._afterInitFuncList.push({ initFunc, order });
  }

  setup(done: () => void, failed: (error: unknown) => void): void {
    this.run().then(done).catch(failed);
  }

  private async run(): Promise<void> {
    callPageHook('beforeAppStart');
    const compareOrder = (a: InitEntry, b: InitEntry): number => a.order - b.order;
    Engine2DStarter._initFuncList.sort(compareOrder);
    Engine2DStarter._afterInitFuncList.sort(compareOrder);
    await this.setupVersions();
    await runInitFunctions(Engine2DStarter._initFuncList);
    await runInitFunctions(Engine2DStarter._afterInitFuncList);
    callPageHook('beforeInitEngine');
    await this.initEngine();
    callPageHook('afterInitEngine');
  }

  private async setupVersions(): Promise<void> {
    const versions = ResVersionManager.instance;
    versions.init();
    // The page can change these options in `AppEnvironment`.
    AssetManager.instance.policy = AppEnvironment;
    const cdn = HostEnvironment.getVar('cdnList');
    if (cdn) versions.setupCdn(cdn);
    versions.useHashedUrl = Boolean(HostEnvironment.getVar('useHashedUrl'));
    versions.setupPkgFiles(HostEnvironment.getVar('pkgFiles'));
    const login = HostEnvironment.getVar('loginVersion');
    if (versions.useHashedUrl && login) {
      for (const file of [login.res, login.verFile]) if (file) versions.addHashedVersionCfg(file);
    }
    if (Engine2DStarter.loadDefaultResData) await loadResourceList(login?.res ?? DEFAULT_RESOURCE_LIST);
  }

  private async initEngine(): Promise<void> {
    const layers = LayerManager.instance;
    const { stage } = layers;
    layers.originWidth = this.designWidth;
    layers.originHeight = this.designHeight;
    const dispatcher = EnterFrameDispatcher.instance;
    stage.onFrame = (now) => {
      stage.frameRate = dispatcher.frameRate;
      dispatcher.tick(now);
    };
    const container = document.getElementById('game') ?? document.body;
    await startStage(stage, container, this.designWidth, this.designHeight);
  }
}

function loadResourceList(path: string): Promise<void> {
  const assets = AssetManager.instance;
  return new Promise((resolve) => {
    const onLoaded = (): void => {
      const wrapper = assets.getAssetWrapper<ResourceList | null>(path);
      UIResHelper.instance.parseResourceInfo(wrapper.data);
      wrapper.dispose();
      resolve();
    };
    assets.loadAsset(path, onLoaded, /* thisArg */ null, 'json');
  });
}

/** Runs init functions sequentially. One that throws aborts the start. */
async function runInitFunctions(list: InitEntry[]): Promise<void> {
  for (const [index, { initFunc }] of list.entries()) {
    await new Promise<void>((resolve, reject) => {
      try {
        initFunc(resolve);
      } catch (error) {
        console.error(`init error!${index}`, initFunc, error);
        reject(error);
      }
    });
  }
}

/** API for scripts of the host page, which can register init functions and services. */
(globalThis as { app?: object }).app ??= {
  projectCore: { EngineStarer, Engine2DStarter, HostEnvironment, AppEnvironment, ServiceContainer },
};
