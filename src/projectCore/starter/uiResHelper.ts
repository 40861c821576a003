import { reportError } from '../../base/report';

interface ResEntry {
  name: string;
  /** Relative to "resource/". */
  url: string;
}
interface LayoutNode {
  gId?: string;
  children?: LayoutNode[];
}
interface LayoutData extends LayoutNode {
  name: string;
  gId2ChildNode?: Map<string, LayoutNode>;
}

export interface ResourceList {
  resources?: ResEntry[];
}

/** Resources and UI layouts ("skins") by name. */
export class UIResHelper {
  static readonly instance = new UIResHelper();
  private readonly _resources = new Map<string, ResEntry>();

  parseResourceInfo(file: ResourceList | null): void {
    for (const entry of file?.resources ?? []) this._resources.set(entry.name, entry);
  }

  // All below is unused so far, meant for panels that are built in code instead of `content/screens`.
  private readonly _layouts = new Map<string, LayoutData>();
  getResInfo(name: string): ResEntry | null {
    return this._resources.get(name) ?? null;
  }

  /** Parses an image source: a path, or a name in the resource list with a frame, such as "common_json.ok". */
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

  regEuiSkin(layout: LayoutData): void {
    layout.gId2ChildNode = new Map();
    const visit = (node: LayoutNode): void => {
      if (node.gId) layout.gId2ChildNode!.set(node.gId, node);
      node.children?.forEach(visit);
    };
    layout.children?.forEach(visit);
    this._layouts.set(layout.name, layout);
  }
  getEuiSkinCfg(name: string): LayoutData | null {
    return this._layouts.get(name) ?? null;
  }
}
