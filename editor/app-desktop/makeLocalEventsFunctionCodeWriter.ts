import {
  type MakeEventsFunctionCodeWriter,
  makeCodeFileNames,
} from '@editor/extensions/EventsFunctionCodeWriter';
import { runFsOperationExclusively } from '@editor/storage/FileOperationsMutex';
import { optionalRequire } from '@foundation/optionalRequire';

/** Writes the code of extensions into a folder of this window: others may have projects with extensions of that name. */
export const makeLocalEventsFunctionCodeWriter: MakeEventsFunctionCodeWriter = ({ onWriteFile }) => {
  let folder: string | undefined;
  const getFileName = makeCodeFileNames();

  const getIncludeFileFor = (codeName: string): string => {
    folder ??= claimFolder();
    return `${folder}/${getFileName(codeName)}`;
  };
  /** The files that wait for their turn share one IPC call: a project can have thousands. */
  let batch: { files: { type: 'write'; path: string; content: string }[]; written: Promise<void> } | null =
    null;
  const startBatch = () => {
    const files: NonNullable<typeof batch>['files'] = [];
    const write = async () => {
      batch = null;
      const [failure] = await optionalRequire('fs')!.promises.apply(files);
      if (failure) throw failure.error;
    };
    return { files, written: Promise.resolve().then(() => runFsOperationExclusively(write)) };
  };
  const writeCode = (codeName: string, content: string): Promise<void> => {
    const includeFile = getIncludeFileFor(codeName);
    onWriteFile({ includeFile, content });
    batch ??= startBatch();
    batch.files.push({ type: 'write', path: includeFile, content });
    return batch.written;
  };
  return {
    getIncludeFileFor,
    writeFunctionCode: writeCode,
    writeBehaviorCode: writeCode,
    writeObjectCode: writeCode,
  };
};

function claimFolder(): string {
  const name = 'VNGeneratedEventsFunctions-';
  try {
    return optionalRequire('system')!.claimTemporaryFolder(name);
  } catch (error) {
    console.error('Unable to create the directory where to output events functions generated code: ', error);
    // Write failures are reported to the callers that need the code. Only the user can write there.
    return optionalRequire('path')!.join(optionalRequire('info')!.userDataFolder, name);
  }
}
