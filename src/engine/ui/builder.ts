// Builds the children, controllers and transitions of a component from package data.

import { reportError } from '../../base/report';
import type { ChildData, ComponentItem } from './format';
import { StateController } from './stateController';
import { Transition } from './transition';
import type { UIComponent } from './uiComponent';
import { createChild } from './uiFactory';
import { UIGroup } from './uiGroup';
import type { UIObject } from './uiObject';

/** Builds a component. Its class's hooks run last, when children, controllers and transitions exist. */
export function constructComponent(owner: UIComponent, item: ComponentItem, url: string): void {
  owner.isUnderConstruction = true;
  owner.resourceURL = url;
  owner.designWidth = item.size[0];
  owner.designHeight = item.size[1];
  owner.setSize(...item.size);
  buildParts(owner, item);
  owner.isUnderConstruction = false;
  owner.scrollPane?.onContentChanged();
  try {
    // Generated classes store their children in fields here. The hook gets the package data, not XML.
    owner.constructFromXML(item);
    // Handwritten classes initialise themselves here.
    owner.onConstruct();
  } catch (error) {
    // An error in one cell must not break the whole screen.
    reportError(`building ${item.name} (${owner.resourceURL})`, error);
  }
}

/** Builds everything in the component. The order matters, because most steps need the results of earlier ones. */
function buildParts(owner: UIComponent, item: ComponentItem): void {
  if (item.pivot) owner.setPivot(item.pivot[0], item.pivot[1], item.anchor ?? false);
  if (item.blocksTouches === false) owner.blocksTouches = false;
  owner.controllers = (item.controllers ?? []).map((data) => new StateController(owner, data));
  if (item.overflow === 'hidden') owner.clip();

  const builtChildren: BuiltChild[] = item.children.map((data) => {
    const child = createChild(data);
    child.setup(data);
    return { child: owner.addChild(child), data };
  });
  // Constraints refer to siblings.
  for (const { child, data } of builtChildren) {
    addConstraints(owner, child, data);
    addStateBindings(owner, child, data);
  }
  // Siblings follow auto-sized texts, if these are larger or smaller than estimated.
  for (const { child, data } of builtChildren) if (data.size) child.applyMeasuredSize(data.size);
  // Groups measure and align members of their final size.
  addGroupMembers(builtChildren);
  for (const { child, data } of builtChildren) child.setupAfterSiblings(data);
  // Initial states change the finished children.
  for (const controller of owner.controllers) owner.applyController(controller, /* isInitial */ true);
  if (item.overflow === 'scroll' && item.scroll) owner.setupScroll(item.scroll);
  if (item.mask) owner.setMask(owner.getChild(item.mask));
  if (item.transitions) owner.setupTransitions(item.transitions.map((data) => new Transition(owner, data)));
  owner.setupControl(item);
}

interface BuiltChild {
  child: UIObject;
  data: ChildData;
}

function addGroupMembers(builtChildren: BuiltChild[]): void {
  for (const { child: group } of builtChildren) {
    if (!(group instanceof UIGroup)) continue;
    const members = builtChildren.filter(({ data }) => data.group === group.name);
    group.setMembers(members.map(({ child }) => child));
  }
}

/** Lets a child follow its siblings or the component. */
function addConstraints(owner: UIComponent, child: UIObject, data: ChildData): void {
  for (const { to, kinds } of data.constraints ?? []) {
    const target = to ? owner.getChild(to) : owner;
    if (target) child.constraints.add(target, kinds);
  }
}

/** Lets a child change with the controllers of the component. */
function addStateBindings(owner: UIComponent, child: UIObject, data: ChildData): void {
  for (const binding of data.stateBindings ?? []) {
    const controller = owner.getController(binding.controller);
    if (controller) child.stateBindings.add(binding, controller);
  }
}
