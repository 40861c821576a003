import { Node } from './node';

/** The root of the display tree. */
export class Stage extends Node {}
