// Makes objects from package data. For each component address the registry tells the class to construct: the last
// registration counts, for objects of their own as for children and cells.

import { reportOnce } from '../../base/report';
import { constructComponent } from './builder';
import type { ChildData, ComponentItem } from './format';
import { UIButton } from './uiButton';
import { UIClip } from './uiClip';
import { UIComponent } from './uiComponent';
import { UIGraph } from './uiGraph';
import { UIGroup } from './uiGroup';
import { UIImage } from './uiImage';
import { UIInput } from './uiInput';
import { UILabel } from './uiLabel';
import { UIList } from './uiList';
import { UILoader } from './uiLoader';
import type { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';
import { UIProgressBar } from './uiProgressBar';
import { UISlider } from './uiSlider';
import { UIRichText, UIText } from './uiText';

export type UIComponentClass = new () => UIComponent;

const classes = new Map<string, UIComponentClass>();

// Functions, because lists and loaders make objects themselves: their modules and this one import each other.
const extensions = (): Record<NonNullable<ComponentItem['extension']>, UIComponentClass> => ({
  button: UIButton,
  progress: UIProgressBar,
  slider: UISlider,
  label: UILabel,
  combo: UIButton,
});

const childClasses = (): Record<Exclude<ChildData['type'], 'component'>, new () => UIObject> => ({
  image: UIImage,
  graph: UIGraph,
  text: UIText,
  richtext: UIRichText,
  input: UIInput,
  loader: UILoader,
  clip: UIClip,
  group: UIGroup,
  list: UIList,
});
let children: ReturnType<typeof childClasses> | null = null;

export const UIFactory = {
  /** The same as `setExtension`. */
  setPackageItemExtension(url: string, cls: UIComponentClass): void {
    classes.set(UIPackage.normalize(url), cls);
  },
  setExtension(url: string, cls: UIComponentClass): void {
    UIFactory.setPackageItemExtension(url, cls);
  },

  /** Null and one log line when the package or the component is missing. */
  createObject(packageName: string, name: string, cls?: UIComponentClass): UIComponent | null {
    return UIFactory.createObjectFromURL(`ui://${packageName}/${name}`, cls);
  },

  createObjectFromURL(url: string, cls?: UIComponentClass): UIComponent | null {
    const found = UIPackage.find(url);
    if (found?.item.type === 'component') return build(found.pkg, found.item, cls);
    if (found) reportOnce(`"${url}" is no component but a ${found.item.type}`);
    return null;
  },
};

function build(pkg: UIPackage, item: ComponentItem, own?: UIComponentClass): UIComponent {
  const cls =
    own ??
    classes.get(`ui://${pkg.id}${item.id}`) ??
    (item.extension ? extensions()[item.extension] : UIComponent);
  const object = new cls();
  constructComponent(object, item, pkg.id);
  return object;
}

export function createChild(data: ChildData): UIObject {
  children ??= childClasses();
  if (data.type !== 'component') return new children[data.type]();
  // An address that leads nowhere leaves an empty place of the same name.
  return UIFactory.createObjectFromURL(data.src) ?? new UIComponent();
}
