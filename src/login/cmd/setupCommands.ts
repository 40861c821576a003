// Login commands that configure the client.

import { ClockTimeDispatcher } from '../../base/clockTimeDispatcher';
import { AppSimpleCommand } from '../../base/commands';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import { UIConfig } from '../../engine/ui/uiConfig';
import { NetManager } from '../../framework/net/netManager';
import { LayerManager } from '../../framework/panels/layerManager';
import { SystemPanels } from '../../framework/panels/systemPanels';
import { MusicConst } from '../../framework/sounds/musicConst';
import { WorkerUtils } from '../../framework/utils/workerUtils';
import { AppEnvironment, HostEnvironment } from '../../projectCore/starter/environment';
import { GUIMgr } from '../../projectCore/ui/guiMgr';
import { EuiSystemPanels } from '../panels/systemPanels';

/** From back to front. "newbie" is the tutorial. */
const LAYERS = [
  'below_battle',
  'battle',
  'lobby',
  'popup',
  'popupcustom',
  'effect',
  'tips',
  'newbie',
  'aboveNewbie',
];
/** Layers that start below the free space at the top of tall screens. */
const OFFSET_LAYERS = ['lobby', 'popup', 'effect'];

/** Starts the frame loop and creates the layers of the screen. */
export class InitUtilsCommand extends AppSimpleCommand {
  constructor(private readonly _text = '正在初始化系统组件...') {
    super();
  }
  override execute(): void {
    this.log(this._text);
    const dispatcher = EnterFrameDispatcher.instance;
    // Calling order of the listener types. Nothing uses types other than 0 so far.
    dispatcher.init([2, 0, 1], /* driver */ null, AppEnvironment.FRAME_RATE);
    dispatcher.addTimeListener(ClockTimeDispatcher.instance, 1000);
    const layers = LayerManager.instance;
    layers.initLayerManager(LAYERS, /* minAspectRatio */ 1.775, /* maxAspectRatio */ 2.3);
    const updateOffsets = (): void => {
      for (const name of OFFSET_LAYERS) layers.get2dLayerByType(name).y = layers.topInset;
    };
    updateOffsets();
    // Desktop windows can change their shape at any time.
    layers.stage.on('resize', updateOffsets);
    this.success();
  }
}

/** Returns a URL such as "https://game.example/api/". */
export function getHttpBaseUrl(): string {
  const protocol = HostEnvironment.getVar('webProtocol');
  const host = HostEnvironment.getVar('webHost');
  const path = HostEnvironment.getVar('webRelativePath');
  return path ? `${protocol}://${host}/${path}/` : `${protocol}://${host}/`;
}
export const updateHttpBaseUrl = (): void => NetManager.instance.setHttpSite(getHttpBaseUrl());

/** Sets the URL for HTTP requests, which the server configuration may have changed. */
export class InitNetCfgCommand extends AppSimpleCommand {
  override execute(): void {
    HostEnvironment.callFunc('funcBeforeNetSet');
    updateHttpBaseUrl();
    this.success();
  }
}

/** Returns whether the GPU supports ETC1 or PVRTC textures, like those of phones. */
function hasMobileGpu(): boolean {
  const gl = document.createElement('canvas').getContext('webgl');
  const names = [
    'WEBGL_compressed_texture_etc1',
    'WEBGL_compressed_texture_pvrtc',
    'WEBKIT_WEBGL_compressed_texture_pvrtc',
  ];
  return names.some((name) => gl?.getExtension(name));
}

/** Starts the worker that decompresses files, if the build has one. */
export class InitWorkerUtilCommand extends AppSimpleCommand {
  override execute(): void {
    const path = HostEnvironment.getVar('workerPath');
    // Other devices decompress files fast enough without a worker.
    if (path && hasMobileGpu()) WorkerUtils.init(path, HostEnvironment.getVar('workerRequires') ?? []);
    this.success();
  }
}

/** Provides the dialogs and the loading indicator. */
export class EuiSystemPanelsSetupCommand extends AppSimpleCommand {
  override execute(): void {
    SystemPanels.registerSystemPanel(new EuiSystemPanels());
    this.success();
  }
}

/** Starts the UI library, and connects it to the sound player. */
export class InitFGuiCommand extends AppSimpleCommand {
  override execute(): void {
    // biome-ignore lint/plugin: `itemUrl` would check this name, but the login code can't import it.
    GUIMgr.defaultBtnSound = 'ui://Common/click';
    GUIMgr.me.startup();
    UIConfig.playSound = (path) => void MusicConst.playSound(path);
    this.success();
  }
}
