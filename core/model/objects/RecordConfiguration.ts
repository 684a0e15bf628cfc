/*
 * Turns a table of property rows into a working configuration. The rows give the content its type,
 * its default values, its entries in the property list and the parsing of edited text, so a
 * subclass needs little more than its table. Content is one flat record that subclasses read and
 * write directly; saving copies it and loading replaces it.
 */
import { translate } from '../../binding/translation';
import type { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import {
  type JsonRecord,
  readLike,
  readRecord,
  readWithin,
  type SimpleValues,
} from '../../serialization/json';
import { describeProperty, type PropertyRow } from '../../tables/propertyTable';
import { readPropertyText } from '../../tables/propertyValues';
import { ObjectConfiguration } from './ObjectConfiguration';

/**
 * Widens literal types: a default of 1 in a constant table would otherwise allow no number but 1.
 */
type General<Value> = Value extends string ? string : Value extends number ? number : boolean;

/** The record that has a value for each row of a table. */
export type ContentOf<Rows extends readonly PropertyRow[]> = {
  -readonly [Row in Rows[number] as Row['name']]: General<Row['value']>;
};

type NamedRow<Content, Name extends keyof Content> = Omit<PropertyRow, 'name' | 'value'> & { name: Name };

/** The rows of a table whose default values the runtime shares. */
export const withDefaults = <Content extends SimpleValues>(
  defaults: Content,
  rows: readonly NamedRow<Content, keyof Content & string>[],
) =>
  rows.map((row) => ({ ...row, value: defaults[row.name] })) as {
    /**
     * One row type for each name, so that a name stays tied to the type of its own value.
     */
    [Name in keyof Content & string]: NamedRow<Content, Name> & { value: Content[Name] };
  }[keyof Content & string][];

/** A configuration that a table of properties fully describes. Stored under `content`. */
export abstract class RecordConfiguration<
  const Rows extends readonly PropertyRow[],
> extends ObjectConfiguration {
  content: ContentOf<Rows>;

  constructor(private readonly rows: Rows) {
    super();
    this.content = this.defaults;
  }
  /**
   * Builds a new record at each call, so that configurations never share one.
   */
  private get defaults(): ContentOf<Rows> {
    return Object.fromEntries(this.rows.map(({ name, value }) => [name, value])) as ContentOf<Rows>;
  }

  override getProperties(): MapStringPropertyDescriptor {
    const properties = super.getProperties();
    const content: SimpleValues = this.content;
    for (const row of this.rows) describeProperty(properties, row, String(content[row.name]), translate);
    return properties;
  }
  override updateProperty(name: string, text: string): boolean {
    const row = this.rows.find((candidate) => candidate.name === name);
    // An unknown name or a choice that isn't offered changes nothing.
    if (!row || !isOffered(row, text)) return false;
    // A row's own parser replaces the general one for its type; with either, undefined refuses the
    // text.
    const value = row.parse ? row.parse(text) : readPropertyText(row.type, text);
    if (value === undefined) return false;
    Object.assign(this.content, { [name]: value });
    return true;
  }

  save(): JsonRecord {
    return { content: { ...this.content } };
  }
  load(data: JsonRecord): void {
    const content = readRecord(data, 'content');
    // Starts from the defaults of the rows, not from the current content, so earlier values don't
    // leak into a loaded record.
    this.content = readWithin('content', () => readLike(content, this.defaults));
  }
}

/**
 * Compares with the stored text of a choice, not its label: for ['low', 'Low quality'], only 'low'
 * matches. Rows without choices accept any text here.
 */
const isOffered = ({ choices }: PropertyRow, text: string): boolean =>
  !choices || choices.some((choice) => (typeof choice === 'string' ? choice : choice[0]) === text);
