import { BoundObject } from '../../binding/BoundObject';
import { Vector } from '../../binding/collections';
import type { Instruction } from '../../events/Instruction';
import type { InstructionMetadata } from '../../metadata/InstructionMetadata';
import { MetadataProvider } from '../../metadata/MetadataProvider';
import type { ParameterMetadata } from '../../metadata/ParameterMetadata';

/** A search goes through the same few sentences for thousands of events. */
const splitSentences = new Map<string, readonly string[]>();

/** Fixed texts at the even positions, and the indexes of the parameters between them at the odd ones. */
function splitSentence(sentence: string): readonly string[] {
  let pieces = splitSentences.get(sentence);
  if (!pieces) {
    pieces = sentence.split(/_PARAM(\d+)_/);
    splitSentences.set(sentence, pieces);
  }
  return pieces;
}

/**
 * How the editor shows the values of a parameter: "add" for "+". Returns nothing for a parameter whose values are always
 * shown as they are stored.
 */
export type GetShownText = (parameter: ParameterMetadata) => ((value: string) => string) | undefined;

/** For each parameter of an instruction. */
export type ShownTexts = readonly ReturnType<GetShownText>[];

/** With the values as they are stored, unless there are other texts for them. */
export const fillSentence = (
  sentence: string,
  { parameters }: Instruction,
  shownTexts?: ShownTexts,
): string =>
  splitSentence(sentence).reduce((text, piece, position) => {
    if (position % 2 === 0) return text + piece;
    const index = Number(piece);
    const value = parameters[index] ?? '';
    return text + (shownTexts?.[index]?.(value) ?? value);
  }, '');

/** Formats instructions as sentences. */
export class InstructionSentenceFormatter extends BoundObject {
  static get(): InstructionSentenceFormatter {
    formatter ??= new InstructionSentenceFormatter();
    return formatter;
  }

  getFullText(instruction: Instruction, metadata: InstructionMetadata, getShownText?: GetShownText): string {
    return MetadataProvider.isBadInstructionMetadata(metadata)
      ? metadata.sentence
      : fillSentence(
          metadata.getSentence(),
          instruction,
          getShownText && metadata.parameters.parameters.map(getShownText),
        );
  }

  getAsFormattedText(instruction: Instruction, metadata: InstructionMetadata): FormattedText {
    // Editors recognise this string and replace it, so it is never translated.
    if (MetadataProvider.isBadInstructionMetadata(metadata))
      return new FormattedText([new TextPiece(metadata.sentence)]);
    const pieces = splitSentence(metadata.getSentence()).map((text, position) =>
      position % 2 === 0
        ? new TextPiece(text)
        : new TextPiece(instruction.parameters[Number(text)] ?? '', Number(text)),
    );
    return new FormattedText(pieces.filter((piece) => piece.getString() !== '' || piece.getUserData() >= 0));
  }
}

let formatter: InstructionSentenceFormatter | undefined;

/** A sentence in pieces: fixed texts, and the values of parameters. */
export class FormattedText extends Vector<TextPiece> {
  getString(index: number): string {
    return this.at(index).getString();
  }
  getTextFormatting(index: number): TextPiece {
    return this.at(index);
  }
}

export class TextPiece extends BoundObject {
  constructor(
    private readonly text: string,
    private readonly parameterIndex = -1,
  ) {
    super();
  }
  getString(): string {
    return this.text;
  }
  /** The index of the parameter whose value it is; -1 for fixed texts. */
  getUserData(): number {
    return this.parameterIndex;
  }
}
