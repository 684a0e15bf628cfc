import { BoundObject } from '../../binding/BoundObject';
import { Vector } from '../../binding/collections';
import type { Instruction } from '../../events/Instruction';
import type { InstructionMetadata } from '../../metadata/InstructionMetadata';
import { MetadataProvider } from '../../metadata/MetadataProvider';

/** Formats instructions as sentences. */
export class InstructionSentenceFormatter extends BoundObject {
  static get(): InstructionSentenceFormatter {
    formatter ??= new InstructionSentenceFormatter();
    return formatter;
  }

  getAsFormattedText(instruction: Instruction, metadata: InstructionMetadata): FormattedText {
    // Editors recognise this string and replace it, so it is never translated.
    if (MetadataProvider.isBadInstructionMetadata(metadata))
      return new FormattedText([new TextPiece(metadata.sentence)]);
    const pieces = metadata
      .getSentence()
      .split(/_PARAM(\d+)_/)
      .map((text, position) =>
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
