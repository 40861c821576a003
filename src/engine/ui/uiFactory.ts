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

/** Registered classes by component URL, in the form with IDs. */
const customClasses = new Map<string, UIComponentClass>();

// Functions instead of classes, because circular imports may load this module before the classes.
const CREATE_CONTROL: Record<NonNullable<ComponentItem['controlType']>, () => UIComponent> = {
  button: () => new UIButton(),
  progress: () => new UIProgressBar(),
  slider: () => new UISlider(),
  label: () => new UILabel(),
  // Unused so far: meant for buttons whose code opens a list.
  combo: () => new UIButton(),
};
const CREATE_CHILD: Record<Exclude<ChildData['type'], 'component'>, () => UIObject> = {
  image: () => new UIImage(),
  shape: () => new UIShape(),
  text: () => new UIText(),
  richtext: () => new UIRichText(),
  input: () => new UIInput(),
  dynamicImage: () => new UIDynamicImage(),
  clip: () => new UIClip(),
  group: () => new UIGroup(),
  list: () => new UIList(),
};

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

function buildComponent(pkg: UIPackage, item: ComponentItem, cls?: UIComponentClass): UIComponent {
  const url = pkg.urlOf(item);
  const component = createComponent(item, cls ?? customClasses.get(url));
  constructComponent(component, item, url);
  return component;
}

function createComponent({ controlType }: ComponentItem, customClass?: UIComponentClass): UIComponent {
  if (customClass) return new customClass();
  return controlType ? CREATE_CONTROL[controlType]() : new UIComponent();
}

export function createChild(data: ChildData): UIObject {
  if (data.type !== 'component') return CREATE_CHILD[data.type]();
  // Missing components are replaced by an empty one.
  return UIFactory.createObjectFromURL(data.src) ?? new UIComponent();
}
