/**
 * Loads events-based extensions: each is declared in the platform, for the lists of conditions and actions, and its
 * code is generated for the game.
 */
import type {
  BoundObject,
  EventsBasedBehavior,
  EventsBasedObject,
  EventsFunction,
  EventsFunctionsExtension,
  PlatformExtension,
  Project,
  SetString,
} from '@core/library';
import { getExtensions } from '@editor/project/extensions';
import { mapFor } from '@editor/project/mapFor';
import { makePauses } from '@foundation/async/timeSlices';
import type { EventsFunctionCodeWriter } from './EventsFunctionCodeWriter';

interface Declaration {
  project: Project;
  extension: EventsFunctionsExtension;
  platformExtension: PlatformExtension;
  codeWriter: EventsFunctionCodeWriter;
  codeNamespacePrefix: string;
  /** Hands over an object that is freed when the extension is declared. */
  own<Item extends BoundObject>(item: Item): Item;
  free(): void;
}

/** A function, behavior or object that is declared in the platform. */
interface DeclaredItem {
  metadata: { addIncludeFiles(paths: readonly string[]): unknown };
  /** Returns the code, and adds the files that it needs. */
  generateCode(includeFiles: SetString): string;
  writeCode(code: string): Promise<void>;
}

const logPrefix = '[EventsFunctionsExtensionsLoader]';

/**
 * Declares all extensions, and then generates their code, in which each can use what the others declare. Rejects with
 * the first failure.
 */
export async function loadProjectEventsFunctionsExtensions(
  project: Project,
  codeWriter: EventsFunctionCodeWriter,
): Promise<void> {
  const pause = makePauses();
  for (const phase of ['metadata', 'codegen'] as const) {
    const failures: unknown[] = [];
    // One at a time: side by side, they would all finish in the same task and block the page.
    for (const extension of getExtensions(project)) {
      await pause();
      if (!extension.isAlive) continue;
      const name = extension.getName();
      try {
        if (phase === 'metadata')
          reloadProjectEventsFunctionsExtensionMetadata(project, extension, codeWriter);
        else await generateExtensionCode(startDeclaration(project, extension, codeWriter), pause);
      } catch (error) {
        console.error(`${logPrefix} Failed to load extension "${name}" (phase=${phase}):`, error);
        failures.push(error);
      }
    }
    if (failures.length > 0) throw failures[0];
  }
}

/** Declares one extension again, after an edit. Its code stays as it was written last. */
export function reloadProjectEventsFunctionsExtensionMetadata(
  project: Project,
  extension: EventsFunctionsExtension,
  codeWriter: EventsFunctionCodeWriter,
): void {
  const declaration = startDeclaration(project, extension, codeWriter);
  try {
    for (const declareItem of getItems(declaration).flat()) declareItem();
    vn.JsPlatform.get().addNewExtension(declaration.platformExtension);
  } finally {
    declaration.free();
  }
}

/** Agents and exports may still use a project that was closed. The next one must not get its extensions. */
const unloadedProjects = new WeakSet<Project>();

export const isProjectUnloaded = (project: Project): boolean => unloadedProjects.has(project);

export function unloadProjectEventsFunctionsExtensions(project: Project): void {
  unloadedProjects.add(project);
  for (const extension of getExtensions(project))
    unloadProjectEventsFunctionsExtension(project, extension.getName());
}

export const unloadProjectEventsFunctionsExtension = (_project: Project, extensionName: string): void =>
  vn.JsPlatform.get().removeExtension(extensionName);

function getFreeFunctions(extension: EventsFunctionsExtension): EventsFunction[] {
  const functions = extension.getEventsFunctions();
  return mapFor(0, functions.getEventsFunctionsCount(), (index) => functions.getEventsFunctionAt(index));
}

function startDeclaration(
  project: Project,
  extension: EventsFunctionsExtension,
  codeWriter: EventsFunctionCodeWriter,
): Declaration {
  const helper = vn.MetadataDeclarationHelper;
  const platformExtension = new vn.PlatformExtension();
  const owned: BoundObject[] = [platformExtension];
  helper.declareExtension(platformExtension, extension);
  // Whatever the extension declares may call its free functions.
  platformExtension.addIncludeFiles(
    getFreeFunctions(extension).map((freeFunction) =>
      codeWriter.getIncludeFileFor(helper.getFreeFunctionCodeName(extension, freeFunction)),
    ),
  );
  return {
    project,
    extension,
    platformExtension,
    codeWriter,
    codeNamespacePrefix: helper.getExtensionCodeNamespacePrefix(extension),
    own(item) {
      owned.push(item);
      return item;
    },
    free() {
      for (const item of owned) item.delete();
    },
  };
}

/** Writes the code, and declares the extension again, with the files that its code needs. */
async function generateExtensionCode(declaration: Declaration, pause: () => Promise<void>): Promise<void> {
  const { platformExtension } = declaration;
  const platform = vn.JsPlatform.get();
  const findDeclared = () =>
    platform.extensions.find((each) => each.getName() === platformExtension.getName());
  const formerlyDeclared = findDeclared();
  try {
    for (const group of getItems(declaration)) {
      const writes: Promise<void>[] = [];
      for (const declareItem of group) {
        await pause();
        const item = declareItem();
        if (!item) continue;
        const write = item.writeCode(generateCode(declaration, item));
        writes.push(write);
        // It may reject before it is awaited.
        write.catch(() => {});
      }
      await Promise.all(writes);
    }
    // What was declared or unloaded meanwhile is newer. The platform keeps a copy of its own.
    if (findDeclared() === formerlyDeclared) platform.addNewExtension(platformExtension);
  } finally {
    declaration.free();
  }
}

function generateCode({ own }: Declaration, { metadata, generateCode }: DeclaredItem): string {
  const includeFiles = own(new vn.SetString());
  const code = generateCode(includeFiles);
  metadata.addIncludeFiles(own(includeFiles.toNewVectorString()).toJSArray());
  return code;
}

/** Declares an item, unless it was deleted meanwhile. */
type DeclareItem = () => DeclaredItem | null;

/** What declares each item of the extension. Each group is complete before the next one starts. */
function getItems(declaration: Declaration): DeclareItem[][] {
  const declareEach = <Item extends BoundObject>(
    items: Item[],
    declare: (declaration: Declaration, item: Item) => DeclaredItem,
  ): DeclareItem[] => items.map((item) => () => (item.isAlive ? declare(declaration, item) : null));

  const { extension } = declaration;
  const behaviors = extension.getEventsBasedBehaviors();
  const objects = extension.getEventsBasedObjects();
  return [
    declareEach(
      mapFor(0, behaviors.getCount(), (index) => behaviors.getAt(index)),
      declareBehavior,
    ),
    declareEach(
      mapFor(0, objects.getCount(), (index) => objects.getAt(index)),
      declareObject,
    ),
    declareEach(getFreeFunctions(extension), declareFreeFunction),
  ];
}

function declareBehavior(declaration: Declaration, behavior: EventsBasedBehavior): DeclaredItem {
  const { project, extension, platformExtension, codeWriter, codeNamespacePrefix, own } = declaration;
  const helper = vn.MetadataDeclarationHelper;
  const methodNames = own(new vn.MapStringString());
  const metadata = helper.generateBehaviorMetadata(
    project,
    platformExtension,
    extension,
    behavior,
    methodNames,
  );
  const codeNamespace = helper.getBehaviorFunctionCodeNamespace(behavior, codeNamespacePrefix);
  metadata.addIncludeFile(codeWriter.getIncludeFileFor(codeNamespace));
  return {
    metadata,
    generateCode: (includeFiles) =>
      own(new vn.BehaviorCodeGenerator(project)).generateRuntimeBehaviorCompleteCode(
        extension,
        behavior,
        codeNamespace,
        methodNames,
        includeFiles,
        true,
      ),
    writeCode: (code) => codeWriter.writeBehaviorCode(codeNamespace, code),
  };
}

function declareObject(declaration: Declaration, object: EventsBasedObject): DeclaredItem {
  const { project, extension, platformExtension, codeWriter, codeNamespacePrefix, own } = declaration;
  const helper = vn.MetadataDeclarationHelper;
  const methodNames = own(new vn.MapStringString());
  const metadata = helper.generateObjectMetadata(project, platformExtension, extension, object, methodNames);
  const codeNamespace = helper.getObjectFunctionCodeNamespace(object, codeNamespacePrefix);
  metadata.addIncludeFile(codeWriter.getIncludeFileFor(codeNamespace));
  return {
    metadata,
    generateCode: (includeFiles) =>
      own(new vn.ObjectCodeGenerator(project)).generateRuntimeObjectCompleteCode(
        extension,
        object,
        codeNamespace,
        methodNames,
        includeFiles,
        true,
      ),
    writeCode: (code) => codeWriter.writeObjectCode(codeNamespace, code),
  };
}

function declareFreeFunction(declaration: Declaration, freeFunction: EventsFunction): DeclaredItem {
  const { project, extension, platformExtension, codeWriter, codeNamespacePrefix, own } = declaration;
  const helper = vn.MetadataDeclarationHelper;
  const fullName = `${extension.getName()}::${freeFunction.getName()}`;
  const codeName = helper.getFreeFunctionCodeName(extension, freeFunction);
  const metadata = logFailure(`Failed to generate metadata for free function "${fullName}":`, () => {
    const metadata = own(new helper()).generateFreeFunctionMetadata(
      project,
      platformExtension,
      extension,
      freeFunction,
    );
    metadata.addIncludeFile(codeWriter.getIncludeFileFor(codeName));
    return metadata;
  });
  return {
    metadata,
    generateCode: (includeFiles) =>
      logFailure(`Failed to generate code for free function "${fullName}":`, () =>
        own(new vn.EventsFunctionsExtensionCodeGenerator(project)).generateFreeEventsFunctionCompleteCode(
          extension,
          freeFunction,
          helper.getFreeFunctionCodeNamespace(freeFunction, codeNamespacePrefix),
          includeFiles,
          true,
        ),
      ),
    writeCode: (code) => codeWriter.writeFunctionCode(codeName, code),
  };
}

function logFailure<Result>(message: string, run: () => Result): Result {
  try {
    return run();
  } catch (error) {
    console.error(`${logPrefix} ${message}`, error);
    throw error;
  }
}
