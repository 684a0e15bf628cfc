import { callPage } from '../../binding/memory';
import type { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import type { JsonRecord } from '../../serialization/json';
import { toJson } from '../../serialization/Serializer';
import { isRecord } from '../../tables/isRecord';
import type { InitialInstance } from '../instances/InitialInstance';
import { ObjectConfiguration } from './ObjectConfiguration';

/**
 * The configuration of an object type written in a script. The author creates one, sets the initial `content` and
 * assigns the four functions; objects get copies with a content of their own. A missing function is thrown as a plain
 * string, which modules show as is.
 */
export class ObjectJsImplementation extends ObjectConfiguration {
  declare content?: Record<string, unknown>;
  /** The one with the author's functions. */
  private declared: ObjectJsImplementation = this;

  override getProperties(): MapStringPropertyDescriptor {
    const getProperties = this.find('getProperties');
    return returned(
      'getProperties',
      callPage(() => getProperties.call(this)),
    );
  }
  override updateProperty(name: string, value: string): boolean {
    const updateProperty = this.find('updateProperty');
    return Boolean(callPage(() => updateProperty.call(this, name, value)));
  }
  override getInitialInstanceProperties(instance: InitialInstance): MapStringPropertyDescriptor {
    const getProperties = this.find('getInitialInstanceProperties');
    return returned(
      'getInitialInstanceProperties',
      callPage(() => getProperties.call(this, instance)),
    );
  }
  override updateInitialInstanceProperty(instance: InitialInstance, name: string, value: string): boolean {
    const updateProperty = this.find('updateInitialInstanceProperty');
    return callPage(() => updateProperty.call(this, instance, name, value));
  }
  private find<Member extends AssignedMember>(member: Member): ObjectJsImplementation[Member] {
    if (!Object.hasOwn(this.declared, member)) throw `${member} is not defined on a ObjectJsImplementation.`;
    return this.declared[member];
  }

  override clone(): this {
    const copy = new ObjectJsImplementation() as this;
    const { type, project, declared } = this;
    return Object.assign(copy, { type, project, declared, content: deepClone(this.ownContent) });
  }
  protected override makeEmpty(): this {
    return this.clone();
  }
  private get ownContent(): Record<string, unknown> {
    if (!this.content) throw '`content` is not defined on a ObjectJsImplementation.';
    return this.content;
  }

  save(): JsonRecord {
    return { content: toJson(this.ownContent) };
  }
  /** Without a content, it is the one that the author declared. */
  load(data: JsonRecord): void {
    const declared = this.declared.ownContent;
    const content = data['content'] ?? toJson(declared);
    if (!isRecord(content))
      throw new Error('The element passed to ObjectJsImplementation::DoUnserializeFrom is not an object.');
    this.content = deepClone(content);
  }
}

type AssignedMember =
  'getProperties' | 'updateProperty' | 'getInitialInstanceProperties' | 'updateInitialInstanceProperty';

function returned<Result>(member: string, result: Result | undefined): Result {
  if (!result) throw `${member} returned nothing in a vn::ObjectJsImplementation.`;
  return result;
}

/** Records, lists and dates are copied; anything else is taken as it is. */
export function deepClone<Value>(value: Value): Value {
  if (typeof value !== 'object' || value === null) return value;
  if (value instanceof Date) return new Date(value) as Value;
  if (Array.isArray(value)) return value.map(deepClone) as Value;
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, deepClone(member)])) as Value;
}
