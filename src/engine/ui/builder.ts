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
export function constructComponent(owner: UIComponent, item: ComponentItem, packageId: string): void {
  owner.isUnderConstruction = true;
  owner.resourceURL = `ui://${packageId}${item.id}`;
  owner.designWidth = item.size[0];
  owner.designHeight = item.size[1];
  owner.setSize(...item.size);
  buildParts(owner, item);
  owner.isUnderConstruction = false;
  owner.scrollPane?.onContentChanged();
  try {
    // Despite its name, this hook gets the package data.
    owner.constructFromXML(item);
    owner.onConstruct();
  } catch (error) {
    // An error in one cell must not break the whole screen.
    reportError(`building ${item.name} (${owner.resourceURL})`, error);
  }
}

/**
 * Builds everything in the component. The order matters: constraints and state bindings need all siblings, groups need the
 * final sizes, and controllers change the finished children.
 */
function buildParts(owner: UIComponent, item: ComponentItem): void {
  if (item.pivot) owner.setPivot(item.pivot[0], item.pivot[1], item.anchor ?? false);
  if (item.blocksTouches === false) owner.blocksTouches = false;
  owner.controllers = (item.controllers ?? []).map((data) => new StateController(owner, data));
  if (item.overflow === 'hidden') owner.clip();

  const builtChildren: [UIObject, ChildData][] = [];
  for (const data of item.children) {
    const child = createChild(data);
    child.setup(data);
    owner.addChild(child);
    builtChildren.push([child, data]);
  }
  for (const [child, data] of builtChildren) {
    addConstraints(owner, child, data);
    addStateBindings(owner, child, data);
  }
  for (const [child, { size }] of builtChildren) if (size) child.applyMeasuredSize(size);
  for (const [group] of builtChildren) {
    if (!(group instanceof UIGroup)) continue;
    const members = builtChildren.filter(([, data]) => data.group === group.name);
    group.setMembers(members.map(([child]) => child));
  }
  for (const [child, data] of builtChildren) child.setupAfterSiblings(data);
  for (const controller of owner.controllers) owner.applyController(controller, /* isInitial */ true);
  if (item.overflow === 'scroll' && item.scroll) owner.setupScroll(item.scroll);
  if (item.mask) owner.setMask(owner.getChild(item.mask));
  if (item.transitions) owner.setupTransitions(item.transitions.map((data) => new Transition(owner, data)));
  owner.setupControl(item);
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
