import type { PropertyList } from 'mathjax-full/js/core/Tree/Node.js';

const INHERIT = '_inherit_';

/** The defaults of each kind of node, with the global ones behind them. */
const defaultsByKind = new WeakMap<PropertyList, PropertyList>();

function withGlobal(defaults: PropertyList, global: PropertyList): PropertyList {
  let all = defaultsByKind.get(defaults);
  if (!all) {
    all = Object.assign(Object.create(global) as PropertyList, defaults);
    defaultsByKind.set(defaults, all);
  }
  return all;
}

/**
 * The attributes of a formula's node, looked up in turn. The typesetter's own class chains three prototypes for every
 * node, and engines handle prototypes so slowly that this took nearly half the time of every formula.
 */
class LightAttributes {
  private readonly attributes: PropertyList = {};
  private readonly inherited: PropertyList = {};
  private readonly defaults: PropertyList;

  constructor(
    defaults: PropertyList,
    private readonly global: PropertyList,
  ) {
    this.defaults = withGlobal(defaults, global);
  }

  set(name: string, value: PropertyList[string]) {
    this.attributes[name] = value;
  }
  setList(list: PropertyList) {
    Object.assign(this.attributes, list);
  }
  get(name: string) {
    const value = name in this.attributes ? this.attributes[name] : this.getInherited(name);
    return value === INHERIT ? this.global[name] : value;
  }
  getExplicit(name: string) {
    return this.attributes[name];
  }
  getList(...names: string[]) {
    return Object.fromEntries(names.map((name) => [name, this.get(name)]));
  }
  setInherited(name: string, value: PropertyList[string]) {
    this.inherited[name] = value;
  }
  getInherited(name: string) {
    return name in this.inherited ? this.inherited[name] : this.defaults[name];
  }
  getDefault(name: string) {
    return this.defaults[name];
  }
  isSet(name: string) {
    return name in this.attributes || name in this.inherited;
  }
  hasDefault(name: string) {
    return name in this.defaults;
  }
  getExplicitNames() {
    return Object.keys(this.attributes);
  }
  getInheritedNames() {
    return Object.keys(this.inherited);
  }
  getDefaultNames() {
    return Object.keys(this.defaults);
  }
  getGlobalNames() {
    return Object.keys(this.global);
  }
  getAllAttributes() {
    return this.attributes;
  }
  getAllInherited() {
    return this.inherited;
  }
  getAllDefaults() {
    return this.defaults;
  }
  getAllGlobals() {
    return this.global;
  }
}

/** Puts the lighter class in the place where the typesetter looks for its own. */
export function lightenAttributes(): void {
  // Only `require` gives the module itself, whose exports can be replaced.
  const module = require('mathjax-full/js/core/MmlTree/Attributes.js') as { Attributes: unknown };
  module.Attributes = LightAttributes;
}
