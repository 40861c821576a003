// Writes the component classes that code uses: what a screen names is a typed member of its class.

import fs from 'node:fs';
import path from 'node:path';
import type { ChildData, ComponentItem, PackageData } from '../../src/engine/ui/format';
import { ROOT, writeOutput } from './paths';
import { BOOT_PACKAGES } from './screens';
import { noteRead } from './trace';

const KINDS: Record<Exclude<ChildData['type'], 'component' | 'list'>, string> = {
  image: 'UIImage',
  graph: 'UIGraph',
  text: 'UIText',
  richtext: 'UIRichText',
  input: 'UIInput',
  loader: 'UILoader',
  clip: 'UIClip',
  group: 'UIGroup',
};
const BASES: Record<string, string> = { button: 'UIButton', progress: 'UIProgressBar', slider: 'UISlider' };

/** Where the runtime's classes stand, from `src`. */
const moduleOf = (cls: string): string => {
  if (cls === 'GameComponent') return 'projectCore/ui/gameComponent';
  if (cls === 'UIRichText') return 'engine/ui/uiText';
  return `engine/ui/${cls.replace(/^UI/, 'ui').replace(/^T/, 't')}`;
};

/** Members that a class of the runtime has already: a child with such a name, like a button's "title", gets none. */
function ownMembers(cls: string): string[] {
  const file = path.join(ROOT, 'src', `${moduleOf(cls)}.ts`);
  noteRead(file);
  const source = fs.readFileSync(file, 'utf8');
  const parent = new RegExp(`class ${cls} extends (\\w+)`).exec(source)?.[1];
  const names = [...source.matchAll(/^ {2}(?:[a-z]+ )*(\w+)[(:?!;< ]/gm)].map((match) => match[1]);
  return parent ? [...names, ...ownMembers(parent)] : names;
}

const baseOf = ({ extension }: ComponentItem): string => BASES[extension ?? ''] ?? 'GameComponent';

export function writeClasses(packages: PackageData[]): void {
  /** Address to package and class. */
  const classes = new Map<string, [string, string]>();
  for (const pkg of packages) {
    for (const item of pkg.items)
      if (item.type === 'component') classes.set(`ui://${pkg.id}${item.id}`, [pkg.name, item.name]);
  }
  for (const pkg of packages) {
    const folder = BOOT_PACKAGES.includes(pkg.name) ? 'src/login/ui' : 'src/game/ui';
    writeOutput(path.join(ROOT, folder, `${pkg.name}.ts`), packageFile(pkg, classes));
  }
  writeOutput(path.join(ROOT, 'src/game/ui/itemNames.ts'), itemNames(packages));
}

/** Pictures, clips, fonts and sounds that code may show by name; those that differ by a number are one. */
function itemNames(packages: PackageData[]): string {
  const names = packages.flatMap((pkg) =>
    pkg.items
      .filter(({ type, id, name }) => type !== 'component' && name !== id)
      .map(({ name }) => `${pkg.name}/${name.replace(/(0*)\d+(\.\d+)?/g, `$1\${number}`)}`),
  );
  return `// Made by the content build from the screens. Not to be edited.

export type ItemName =
${[...new Set(names)].map((name) => `  | \`${name}\``).join('\n')};
`;
}

function packageFile(pkg: PackageData, classes: Map<string, [string, string]>): string {
  const components = pkg.items.filter((item): item is ComponentItem => item.type === 'component');
  const used = new Set(['UIFactory']);
  const others = new Set<string>();
  const typeOf = (child: ChildData): string => {
    if (child.type === 'list') return `UIList<${classOf(child.item)}>`;
    return child.type === 'component' ? classOf(child.src) : KINDS[child.type];
  };
  const classOf = (address: string): string => {
    const [owner, cls] = classes.get(address)!;
    if (owner === pkg.name) return cls;
    // Classes of the login part and of the game don't know each other.
    if (BOOT_PACKAGES.includes(owner) !== BOOT_PACKAGES.includes(pkg.name)) return 'UIComponent';
    others.add(owner);
    return `${owner}.${cls}`;
  };
  const bodies = components.map((item) => {
    const base = baseOf(item);
    const taken = ownMembers(base);
    const members = [
      ...(item.controllers ?? []).map(({ name }) => ({
        name,
        type: 'UIController',
        getter: 'getController',
      })),
      ...item.children.map((child) => ({ name: child.name, type: typeOf(child), getter: 'getChild' })),
      ...(item.transitions ?? []).map(({ name }) => ({ name, type: 'Transition', getter: 'getTransition' })),
    ].filter(({ name }) => /^[a-z]\w*$/i.test(name) && !/^n\d+$/.test(name) && !taken.includes(name));
    for (const { type } of members) for (const cls of type.match(/\bUI\w+|Transition/g) ?? []) used.add(cls);
    used.add(base);
    return `export class ${item.name} extends ${base} {
  static readonly URL: string = 'ui://${pkg.id}${item.id}';
  static readonly pkgName: string = '${pkg.name}';
  static readonly resName: string = '${item.name}';
  static createInstance(): ${item.name} | null {
    return UIFactory.createObject('${pkg.name}', '${item.name}') as ${item.name} | null;
  }
${members.map(({ name, type }) => `  ${name}!: ${type};`).join('\n')}
  override constructFromXML(data: any): void {
    super.constructFromXML(data);
${members.map(({ name, type, getter }) => `    this.${name} = this.${getter}('${name}') as ${type};`).join('\n')}
  }
}
`;
  });
  const imports = [...used].sort().map((cls) => `import { ${cls} } from '../../${moduleOf(cls)}';`);
  const foreign = [...others].sort().map((other) => `import type * as ${other} from './${other}';`);
  const binds = components.map(({ name }) => `    UIFactory.setPackageItemExtension(${name}.URL, ${name});`);
  return `// Made by the content build from the screens. Not to be edited.
// biome-ignore-all lint: generated

${[...imports, ...foreign].join('\n')}

${bodies.join('\n')}
export const ${pkg.name}Binder = {
  bindAll(): void {
${binds.join('\n')}
  },
};
`;
}
