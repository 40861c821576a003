// Writes the component classes that code uses: typed children, controllers and transitions, bound by name.

import path from 'node:path';
import type { ChildData, ComponentItem, PackageData } from '../../src/engine/ui/format';
import type { Contract, ContractComponent } from './contract';
import { ROOT, writeOutput } from './paths';
import { BOOT_PACKAGES } from './screens';

const KINDS: Record<Exclude<ChildData['type'], 'component'>, string> = {
  image: 'UIImage',
  graph: 'UIGraph',
  text: 'UIText',
  richtext: 'UIRichText',
  input: 'UIInput',
  loader: 'UILoader',
  clip: 'UIClip',
  group: 'UIGroup',
  list: 'UIList',
};
const FILES: Record<string, string> = { UIRichText: 'uiText' };
const EXTENSIONS = {
  button: 'UIButton',
  progress: 'UIProgressBar',
  slider: 'UISlider',
  label: 'UILabel',
  combo: 'UIButton',
};
const BASES = { button: 'UIButton', progress: 'UIProgressBar' };

/** Screens that are not drawn yet: what the name of a child tells of its kind. */
const GUESSES: [RegExp, string][] = [
  [/^(btn|C_Button)/i, 'UIButton'],
  [/^(txt|lb|lbl|lab|title)(_|$)/i, 'UIText'],
  [/^list/i, 'UIList'],
  [/^(img|image)/i, 'UIImage'],
  [/^loader/i, 'UILoader'],
  [/^(bar|sp_bar)/i, 'UIProgressBar'],
  [/^(comp|sp)_/i, 'UIComponent'],
];

interface Member {
  name: string;
  type: string;
  getter: 'getController' | 'getChild' | 'getTransition';
}

/** Packages that no contract names: code may use all of their components. */
function ownContract(packages: PackageData[], contract: Contract): Contract {
  const own: Contract = {};
  for (const pkg of packages) {
    if (contract[pkg.name]) continue;
    const components: Record<string, ContractComponent> = {};
    for (const item of pkg.items) {
      if (item.type !== 'component') continue;
      const base = item.extension === 'button' || item.extension === 'progress' ? item.extension : undefined;
      components[item.name] = {
        id: item.id,
        base,
        controllers: item.controllers?.map(({ name }) => name).filter((name) => name !== 'button'),
        children: item.children
          .map(({ name }) => name)
          .filter((name) => /^[a-z]\w*$/i.test(name) && name !== 'title'),
        transitions: item.transitions?.map(({ name }) => name),
      };
    }
    own[pkg.name] = { id: pkg.id, components };
  }
  return own;
}

export function writeClasses(packages: PackageData[], agreedContract: Contract): void {
  const contract = { ...agreedContract, ...ownContract(packages, agreedContract) };
  const drawn = new Map(packages.map((pkg) => [pkg.name, pkg]));
  /** Address to "Package.Class". */
  const classes = new Map<string, [string, string]>();
  for (const [name, { id, components }] of Object.entries(contract)) {
    for (const [component, data] of Object.entries(components)) {
      const url = `ui://${id}${data.id}`;
      if (!classes.has(url)) classes.set(url, [name, component]);
    }
  }
  /** What components without a class of their own are built as. */
  const plain = new Map<string, string>();
  for (const pkg of packages) {
    for (const item of pkg.items) {
      if (item.type === 'component' && item.extension)
        plain.set(`ui://${pkg.id}${item.id}`, EXTENSIONS[item.extension]);
    }
  }
  for (const [name, agreed] of Object.entries(contract)) {
    const folder = BOOT_PACKAGES.includes(name) ? 'src/login/ui' : 'src/game/ui';
    const text = packageFile(name, agreed.id, agreed.components, drawn.get(name), classes, plain);
    writeOutput(path.join(ROOT, folder, `${name}.ts`), text);
  }
}

function packageFile(
  name: string,
  id: string,
  components: Record<string, ContractComponent>,
  pkg: PackageData | undefined,
  classes: Map<string, [string, string]>,
  plain: Map<string, string>,
): string {
  const used = new Set(['UIFactory']);
  const others = new Set<string>();
  const typeOf = (child: ChildData): string => {
    if (child.type !== 'component') return KINDS[child.type];
    const found = classes.get(child.src);
    if (!found) return plain.get(child.src) ?? 'UIComponent';
    if (found[0] === name) return found[1];
    // Classes of the login part and of the game don't know each other.
    if (BOOT_PACKAGES.includes(found[0]) !== BOOT_PACKAGES.includes(name)) return 'UIComponent';
    others.add(found[0]);
    return `${found[0]}.${found[1]}`;
  };
  const bodies = Object.entries(components).map(([className, agreed]) => {
    const item = pkg?.items.find(
      (each): each is ComponentItem => each.type === 'component' && each.name === className,
    );
    const members: Member[] = [
      ...(agreed.controllers ?? []).map(
        (each): Member => ({ name: each, type: 'UIController', getter: 'getController' }),
      ),
      ...(agreed.children ?? []).map((each): Member => {
        const child = item?.children.find((data) => data.name === each);
        const type = child
          ? typeOf(child)
          : (GUESSES.find(([pattern]) => pattern.test(each))?.[1] ?? 'UIComponent');
        return { name: each, type, getter: 'getChild' };
      }),
      ...(agreed.transitions ?? []).map(
        (each): Member => ({ name: each, type: 'Transition', getter: 'getTransition' }),
      ),
    ];
    for (const { type } of members) if (!type.includes('.') && !(type in components)) used.add(type);
    const base = agreed.base ? BASES[agreed.base] : 'GameComponent';
    used.add(base);
    return classText(name, id, className, agreed.id, base, members);
  });
  const imports = [...used]
    .sort()
    .map((cls) =>
      cls === 'GameComponent'
        ? `import { GameComponent } from '../../projectCore/ui/gameComponent';`
        : `import { ${cls} } from '../../engine/ui/${FILES[cls] ?? cls.replace(/^UI/, 'ui').replace(/^T/, 't')}';`,
    );
  const foreign = [...others].sort().map((other) => `import type * as ${other} from './${other}';`);
  const binds = Object.keys(components).map(
    (cls) => `    UIFactory.setPackageItemExtension(${cls}.URL, ${cls});`,
  );
  return `// Made by the content build from the screens. Not to be edited.
// biome-ignore-all lint: generated

${[...imports, ...foreign].join('\n')}

${bodies.join('\n')}
export const ${name}Binder = {
  bindAll(): void {
${binds.join('\n')}
  },
};
`;
}

function classText(
  pkg: string,
  pkgId: string,
  name: string,
  id: string,
  base: string,
  members: Member[],
): string {
  const fields = members.map((member) => `  ${member.name}!: ${member.type};`);
  const binds = members.map(
    (member) => `    this.${member.name} = this.${member.getter}('${member.name}') as ${member.type};`,
  );
  return `export class ${name} extends ${base} {
  static readonly URL: string = 'ui://${pkgId}${id}';
  static readonly pkgName: string = '${pkg}';
  static readonly resName: string = '${name}';
  static createInstance(): ${name} | null {
    return UIFactory.createObject('${pkg}', '${name}') as ${name} | null;
  }
${fields.join('\n')}
  override constructFromXML(data: any): void {
    super.constructFromXML(data);
${binds.join('\n')}
  }
}
`;
}
