/** Writes the generated code of extensions where previews and exports find it. */
export interface EventsFunctionCodeWriter {
  /** The file of that code: the same one for as long as the page lives. */
  getIncludeFileFor(codeNameOrNamespace: string): string;
  writeFunctionCode(codeName: string, code: string): Promise<void>;
  writeBehaviorCode(codeNamespace: string, code: string): Promise<void>;
  writeObjectCode(codeNamespace: string, code: string): Promise<void>;
}

export type MakeEventsFunctionCodeWriter = (hooks: {
  /** Called before each file is written. */
  onWriteFile(file: { includeFile: string; content: string }): void;
}) => EventsFunctionCodeWriter;
