// Creates UI objects from package data. Components use the class that was last registered for their URL, also if they
// are children or list cells.

import { reportOnce } from '../../base/report';
import { constructComponent } from './builder';
import type { ChildData, ComponentItem } from './format';
import { UIButton } from './uiButton';
import { UIClip } from './uiClip';
import { UIComponent } from './uiComponent';
import { UIDynamicImage } from './uiDynamicImage';
import { UIGroup } from './uiGroup';
import { UIImage } from './uiImage';
import { UIInput } from './uiInput';
import { UILabel } from './uiLabel';
import { UIList } from './uiList';
import type { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';
import { UIProgressBar } from './uiProgressBar';
import { UIShape } from './uiShape';
import { UISlider } from './uiSlider';
import { UIRichText, UIText } from './uiText';

export type UIComponentClass = new () => UIComponent;

const customClasses = new Map<string, UIComponentClass>();

// Functions, because circular imports may load this module before the classes.
const getControlClasses = (): Record<NonNullable<ComponentItem['controlType']>, UIComponentClass> => ({
  button: UIButton,
  progress: UIProgressBar,
  slider: UISlider,
  label: UILabel,
  // Unused so far: combo boxes are buttons whose list is opened by code.
  combo: UIButton,
});

const getChildClasses = (): Record<Exclude<ChildData['type'], 'component'>, new () => UIObject> => ({
  image: UIImage,
  shape: UIShape,
  text: UIText,
  richtext: UIRichText,
  input: UIInput,
  dynamicImage: UIDynamicImage,
  clip: UIClip,
  group: UIGroup,
  list: UIList,
});
let childClasses: ReturnType<typeof getChildClasses> | null = null;

export const UIFactory = {
  /** Sets the class of a component. Replaces an earlier one. */
  registerClass(url: string, cls: UIComponentClass): void {
    customClasses.set(UIPackage.normalize(url), cls);
  },

  /** Returns null and reports an error if the package or component is missing. */
  createObject(packageName: string, name: string, cls?: UIComponentClass): UIComponent | null {
    return UIFactory.createObjectFromURL(`ui://${packageName}/${name}`, cls);
  },

  createObjectFromURL(url: string, cls?: UIComponentClass): UIComponent | null {
    const packageItem = UIPackage.find(url);
    if (packageItem?.item.type === 'component') return buildComponent(packageItem.pkg, packageItem.item, cls);
    if (packageItem) reportOnce(`"${url}" is not a component, but a ${packageItem.item.type}`);
    return null;
  },
};

function buildComponent(pkg: UIPackage, item: ComponentItem, customClass?: UIComponentClass): UIComponent {
  const cls =
    customClass ??
    customClasses.get(`ui://${pkg.id}${item.id}`) ??
    (item.controlType ? getControlClasses()[item.controlType] : UIComponent);
  const object = new cls();
  constructComponent(object, item, pkg.id);
  return object;
}

export function createChild(data: ChildData): UIObject {
  childClasses ??= getChildClasses();
  if (data.type !== 'component') return new childClasses[data.type]();
  // Missing components are replaced by an empty one.
  return UIFactory.createObjectFromURL(data.src) ?? new UIComponent();
}
