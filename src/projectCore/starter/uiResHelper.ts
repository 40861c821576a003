import { reportError } from '../../base/report';

interface ResEntry {
  name: string;
  /** Relative to "resource/". */
  url: string;
}
interface SkinNode {
  gId?: string;
  children?: SkinNode[];
}
interface SkinCfg extends SkinNode {
  name: string;
  gId2ChildNode?: Map<string, SkinNode>;
}

/** Resources and skins by name. */
export class UIResHelper {
  static readonly instance = new UIResHelper();
  private readonly _resources = new Map<string, ResEntry>();

  parseResourceInfo(file: { resources?: ResEntry[] } | null): void {
    for (const entry of file?.resources ?? []) this._resources.set(entry.name, entry);
  }

  // All below is unused so far, meant for panels that are built in code instead of `content/screens`.
  private readonly _skins = new Map<string, SkinCfg>();
  getResInfo(name: string): ResEntry | null {
    return this._resources.get(name) ?? null;
  }

  /** Parses an image source, which is a path or "name.frame" for an entry of the resource list. */
  parseImageSourceInfo(source: string): { imageUrl: string; subKey: string | null } | null {
    if (source.includes('/')) return { imageUrl: source, subKey: null };
    const dot = source.indexOf('.');
    const entry = this._resources.get(dot < 0 ? source : source.slice(0, dot));
    if (!entry) {
      reportError(`can't find image info!${source}`);
      return null;
    }
    return { imageUrl: `resource/${entry.url}`, subKey: dot < 0 ? null : source.slice(dot + 1) };
  }

  regEuiSkin(skin: SkinCfg): void {
    skin.gId2ChildNode = new Map();
    const visit = (node: SkinNode): void => {
      if (node.gId) skin.gId2ChildNode!.set(node.gId, node);
      node.children?.forEach(visit);
    };
    skin.children?.forEach(visit);
    this._skins.set(skin.name, skin);
  }
  getEuiSkinCfg(name: string): SkinCfg | null {
    return this._skins.get(name) ?? null;
  }
}
