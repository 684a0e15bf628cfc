/** A path on the desktop, the file itself in a browser. */
export type ChosenFile = string | File;

/** Writes extensions into files of their own, so that other projects can take them. */
export interface EventsFunctionsExtensionWriter {
  /** Null when the user cancels. */
  chooseEventsFunctionExtensionFile(extensionName?: string): Promise<string | null>;
  writeSerializedObject(content: object, path: string): Promise<void>;
}

/** Reads extensions and asset packs from files. */
export interface EventsFunctionsExtensionOpener {
  /** Empty when the user cancels. */
  chooseEventsFunctionExtensionFile(): Promise<ChosenFile[]>;
  readEventsFunctionExtensionFile(file: ChosenFile): Promise<object>;
  /** Null when the user cancels. */
  chooseAssetPackFile(): Promise<ChosenFile | null>;
  readAssetPackFile(file: ChosenFile): Promise<Blob>;
}
