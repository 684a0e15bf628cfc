import { copyJson, type Json, type JsonRecord } from './json';
import { SerializerElement } from './SerializerElement';

export class Serializer {
  private static canonicalMode = false;

  /** In canonical mode, events that mean the same are written the same way. */
  static isCanonicalMode(): boolean {
    return Serializer.canonicalMode;
  }
  static setCanonicalMode(isCanonical: boolean): void {
    Serializer.canonicalMode = isCanonical;
  }

  static toJSON(element: SerializerElement): string {
    return JSON.stringify(element.toPlain() ?? {});
  }
  /** Invalid JSON returns an empty element: properties pass on whatever the user typed. */
  static fromJSON(text: string): SerializerElement {
    try {
      return new SerializerElement(JSON.parse(text) as Json);
    } catch {
      return new SerializerElement();
    }
  }

  static toJSObject(element: SerializerElement): Json {
    return copyJson(element.toPlain() ?? {});
  }
  static fromJSObject(value: unknown): SerializerElement {
    return new SerializerElement(toJson(value));
  }
}

/** A copy of a plain value as JSON has it: functions and what has no value become empty records. */
export function toJson(value: unknown): Json {
  if (isSimple(value)) return value;
  if (Array.isArray(value)) return value.map(toJson);
  if (typeof value !== 'object' || value === null) return {};
  const copy = { ...value } as JsonRecord;
  for (const key in copy) if (!isSimple(copy[key])) copy[key] = toJson(copy[key]);
  return copy;
}

const isSimple = (value: unknown): value is string | number | boolean =>
  typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean';
