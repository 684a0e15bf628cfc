import {
  type MakeEventsFunctionCodeWriter,
  makeCodeFileNames,
} from '@editor/extensions/EventsFunctionCodeWriter';
import { runFsOperationExclusively } from '@editor/storage/FileOperationsMutex';
import { optionalRequire } from '@foundation/optionalRequire';
import { getOsUserId } from '@foundation/window/platform';

/** Writes the code of extensions into a folder of this window: others may have projects with extensions of that name. */
export const makeLocalEventsFunctionCodeWriter: MakeEventsFunctionCodeWriter = ({ onWriteFile }) => {
  let folder: string | undefined;
  const getFileName = makeCodeFileNames();

  const getIncludeFileFor = (codeName: string): string => {
    folder ??= claimFolder();
    return `${folder}/${getFileName(codeName)}`;
  };
  const writeCode = (codeName: string, content: string): Promise<void> =>
    runFsOperationExclusively(async () => {
      const includeFile = getIncludeFileFor(codeName);
      onWriteFile({ includeFile, content });
      const [failure] = await optionalRequire('fs')!.promises.apply([
        { type: 'write', path: includeFile, content },
      ]);
      if (failure) throw failure.error;
    });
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
    // Write failures are reported to the callers that need the code.
    return optionalRequire('path')!.join(optionalRequire('info')!.temporaryFolder, name + getOsUserId());
  }
}
