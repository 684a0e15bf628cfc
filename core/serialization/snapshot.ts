/**
 * The byte form of plain data, made to be written fast: the page waits for it before every background save.
 *
 * After a header come the values, each after a byte that says what it is. Records of the same members are
 * written as the number of their shape and the values alone, and short texts only once. What a record at some
 * place looks like is most often what the last one there looked like, so shapes are guessed before they are
 * looked up.
 */
import type { Json, JsonRecord } from './json';

/**
 * The writer puts these numbers in front of values and the reader switches on the same table, so
 * changing a number changes what bytes already written mean. `newShape` stands for no value of its
 * own: it announces the member names of a record that follows.
 */
const tags = {
  undefined: 0,
  null: 1,
  false: 2,
  true: 3,
  integer: 4,
  number: 5,
  /** One byte a character, two, or a text that stood there before. */
  text: 6,
  wideText: 7,
  knownText: 8,
  list: 9,
  record: 10,
  newShape: 11,
} as const;

/**
 * Written with the low byte first, so the snapshot starts with the letters V, S, N, 1 in that
 * order.
 */
const signature = 0x314e5356; // "VSN1"
/**
 * Three words of four bytes: signature, total length, checksum. It has to stay a multiple of four,
 * since the checksum counts in words and starts at word 12 / 4 = 3.
 */
const headerLength = 12;
/**
 * Writer and reader both use this limit to decide which texts get a number. If they differed,
 * every later `knownText` could point to the wrong text.
 */
const longestSharedText = 32;

interface Shape {
  readonly id: number;
  readonly keys: readonly string[];
  /** By member: the shape of the last record that stood there, or in the list that stood there. */
  readonly below: (Shape | undefined)[];
}

/**
 * Position, shapes and texts are never reset, so an instance is good for one snapshot.
 */
class SnapshotWriter {
  private bytes = new Uint8Array(1 << 20);
  private view = new DataView(this.bytes.buffer);
  private position = headerLength;
  private readonly shapes = new Map<string, Shape>();
  private readonly texts = new Map<string, number>();

  write(value: Json): Uint8Array {
    this.writeValue(value, undefined);
    // Words are added up for the check, so the length is a multiple of four.
    this.reserve(4);
    // The order matters: padding first, then the length that includes it, then the checksum over
    // the padded words. A lone integer takes 5 bytes, so the position goes from 17 to 20.
    while (this.position % 4 !== 0) this.bytes[this.position++] = 0;
    this.view.setUint32(0, signature, true);
    this.view.setUint32(4, this.position, true);
    this.view.setUint32(8, checksum(new Uint32Array(this.bytes.buffer, 0, this.position / 4)), true);
    // A view, not a copy: the buffer behind it is usually larger than the snapshot, so use the
    // array itself and not its `buffer`.
    return this.bytes.subarray(0, this.position);
  }

  /** Gives the shape of the record, or of the last record in the list. */
  private writeValue(value: Json, guess: Shape | undefined): Shape | undefined {
    // Enough for the largest simple value, a tag and eight bytes. The branches that write a bare
    // tag or a float rely on this and don't check for room themselves.
    this.reserve(16);
    if (typeof value === 'string') this.writeText(value);
    else if (typeof value === 'number') this.writeNumber(value);
    else if (typeof value === 'boolean') this.bytes[this.position++] = value ? tags.true : tags.false;
    else if (value === undefined) this.bytes[this.position++] = tags.undefined;
    else if (value === null) this.bytes[this.position++] = tags.null;
    else if (Array.isArray(value)) return this.writeList(value, guess);
    else return this.writeRecord(value, guess);
    // Simple values hand the guess back, so that in a list such as record, 1, record the second
    // record still profits from the first.
    return guess;
  }

  /**
   * The guess travels from item to item: in a list of alike records, at most the first needs a
   * lookup. An empty list returns the guess it was given.
   */
  private writeList(list: readonly Json[], guess: Shape | undefined): Shape | undefined {
    this.writeTagged(tags.list, list.length);
    let shape = guess;
    for (const item of list) shape = this.writeValue(item, shape);
    return shape;
  }

  private writeRecord(record: JsonRecord, guess: Shape | undefined): Shape {
    const keys = Object.keys(record);
    // Must come before the record's tag, because `findShape` may write a `newShape` entry, which
    // the reader expects ahead of the record. The order of keys counts: a, b and b, a are two
    // shapes, as values are written without names.
    const shape = guess && hasSameItems(guess.keys, keys) ? guess : this.findShape(keys);
    this.reserve(8);
    this.writeTagged(tags.record, shape.id);
    for (let index = 0; index < keys.length; index++)
      shape.below[index] = this.writeValue(record[keys[index] as string], shape.below[index]);
    return shape;
  }
  /**
   * The id is the number of shapes so far, which is also the index at which the reader stores the
   * keys. The keys are joined as JSON so that one key "a,b" isn't taken for the two keys "a" and
   * "b".
   */
  private findShape(keys: string[]): Shape {
    const name = JSON.stringify(keys);
    const known = this.shapes.get(name);
    if (known) return known;
    const shape = { id: this.shapes.size, keys, below: keys.map(() => undefined) };
    this.shapes.set(name, shape);
    this.writeTagged(tags.newShape, keys.length);
    for (const key of keys) this.writeText(key);
    return shape;
  }

  private writeNumber(value: number): void {
    // True for whole numbers that fit in 32 signed bits: 2147483647 takes 5 bytes, 2147483648
    // takes 9 as a float. NaN and the infinities become null, as in JSON.
    if ((value | 0) === value) this.writeTagged(tags.integer, value);
    else if (!Number.isFinite(value)) this.bytes[this.position++] = tags.null;
    else {
      this.bytes[this.position++] = tags.number;
      this.view.setFloat64(this.position, value, true);
      this.position += 8;
    }
  }

  private writeText(text: string): void {
    const known = text.length <= longestSharedText ? this.texts.get(text) : undefined;
    if (known !== undefined) this.writeTagged(tags.knownText, known);
    else this.writeNewText(text);
  }
  private writeNewText(text: string): void {
    const { length } = text;
    // Numbered before the bytes are tried, so that falling back to the wide form doesn't number
    // the text a second time.
    if (length <= longestSharedText) this.texts.set(text, this.texts.size);
    // Room for the wide form at once, so the buffer isn't replaced while the loop writes to
    // `bytes`.
    this.reserve(8 + length * 2);
    const start = this.position;
    this.writeTagged(tags.text, length);
    const { bytes, position } = this;
    for (let index = 0; index < length; index++) {
      const code = text.charCodeAt(index);
      if (code > 0xff) {
        // The first character that doesn't fit in a byte rewinds to the tag, and the wide form
        // overwrites what was written. "é" (0xe9) still fits, "€" (0x20ac) doesn't.
        this.position = start;
        this.writeWideText(text);
        return;
      }
      bytes[position + index] = code;
    }
    this.position += length;
  }
  private writeWideText(text: string): void {
    this.writeTagged(tags.wideText, text.length);
    for (let index = 0; index < text.length; index++) {
      this.view.setUint16(this.position, text.charCodeAt(index), true);
      this.position += 2;
    }
  }

  private writeTagged(tag: number, value: number): void {
    this.reserve(8);
    this.bytes[this.position] = tag;
    this.view.setInt32(this.position + 1, value, true);
    this.position += 5;
  }
  private reserve(length: number): void {
    if (this.position + length <= this.bytes.length) return;
    // Doubling keeps copies rare; the other size is for a single text that is larger than the
    // doubled buffer. The view must be replaced too, or it would go on writing to the old one.
    const grown = new Uint8Array(Math.max(this.bytes.length * 2, this.position + length));
    grown.set(this.bytes);
    this.bytes = grown;
    this.view = new DataView(grown.buffer);
  }
}

/**
 * Rebuilds the writer's tables of shapes and texts by meeting them in the same order, so values
 * can't be skipped or read out of turn.
 */
class SnapshotReader {
  private readonly view: DataView;
  private position = headerLength;
  private readonly shapes: string[][] = [];
  private readonly texts: string[] = [];

  constructor(private readonly bytes: Uint8Array) {
    this.view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  }

  read(): Json {
    const { bytes, view } = this;
    // The cheap checks come first for a reason: with fewer than 12 bytes the header can't be read,
    // and words can't be formed from a length that isn't a multiple of four. The copy starts at
    // offset 0, which `Uint32Array` needs when `bytes` is a part of a larger buffer.
    const isWhole =
      bytes.length >= headerLength &&
      bytes.length % 4 === 0 &&
      view.getUint32(0, true) === signature &&
      view.getUint32(4, true) === bytes.length &&
      view.getUint32(8, true) === checksum(new Uint32Array(bytes.slice().buffer));
    if (!isWhole) throw new Error('These bytes are not a whole snapshot.');
    return this.readValue();
  }

  private readValue(): Json {
    const tag = this.bytes[this.position++];
    switch (tag) {
      case tags.undefined:
        return undefined;
      case tags.null:
        return null;
      case tags.false:
        return false;
      case tags.true:
        return true;
      case tags.integer:
        return this.readInteger();
      case tags.number:
        this.position += 8;
        return this.view.getFloat64(this.position - 8, true);
      case tags.text:
      case tags.wideText:
      case tags.knownText:
        return this.readText(tag);
      case tags.list:
        return Array.from({ length: this.readInteger() }, () => this.readValue());
      case tags.newShape:
        this.shapes.push(
          Array.from({ length: this.readInteger() }, () => this.readText(this.bytes[this.position++])),
        );
        // The shape is only registered here; the record that it was written for comes next and is
        // the actual value.
        return this.readValue();
      case tags.record: {
        const record: JsonRecord = {};
        for (const key of this.shapes[this.readInteger()] ?? []) record[key] = this.readValue();
        return record;
      }
      default:
        throw new Error(`There is nothing like ${tag} in a snapshot.`);
    }
  }

  private readText(tag: number | undefined): string {
    // For a known text this is its number in `texts`, otherwise the count of characters, which is
    // half the count of bytes in the wide form.
    const length = this.readInteger();
    if (tag === tags.knownText) return this.texts[length] ?? '';
    const isWide = tag === tags.wideText;
    let text = '';
    for (let index = 0; index < length; index++)
      text += String.fromCharCode(
        isWide
          ? this.view.getUint16(this.position + index * 2, true)
          : (this.bytes[this.position + index] ?? 0),
      );
    this.position += isWide ? length * 2 : length;
    // The same condition as in `writeNewText`, for narrow and wide texts alike, which keeps the
    // numbers equal on both sides.
    if (length <= longestSharedText) this.texts.push(text);
    return text;
  }
  private readInteger(): number {
    this.position += 4;
    return this.view.getInt32(this.position - 4, true);
  }
}

function hasSameItems(one: readonly string[], other: readonly string[]): boolean {
  if (one.length !== other.length) return false;
  for (let index = 0; index < one.length; index++) if (one[index] !== other[index]) return false;
  return true;
}

/** Adds up everything after the header. */
function checksum(words: Uint32Array): number {
  let sum = 1;
  // Multiplying before each addition makes the order of words count: 2, 3 gives (1 * 31 + 2) * 31
  // + 3 = 1026, while 3, 2 gives 1056.
  for (let index = headerLength / 4; index < words.length; index++)
    sum = (Math.imul(sum, 31) + (words[index] ?? 0)) | 0;
  // Unsigned, because the reader compares it with what `getUint32` returns, which is never
  // negative.
  return sum >>> 0;
}

export const writeSnapshot = (data: Json): Uint8Array => new SnapshotWriter().write(data);

/** Bytes that are empty, cut off or damaged throw. */
export const readSnapshot = (bytes: Uint8Array): Json => new SnapshotReader(bytes).read();
