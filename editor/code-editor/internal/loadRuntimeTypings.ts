/*
 * Sets up the JavaScript language service of a loaded editor: which errors it reports, and which
 * declarations it completes from. Both functions change defaults that all editors of the same
 * Monaco instance share.
 */
import { readRuntimeTypings } from '@editor/preview/readRuntimeTypings';
import type { Monaco } from './monacoEntry';

const contextDeclarations = `
/** Represents the scene being played. */
declare const runtimeScene: vnrt.RuntimeScene;
/** The instances of objects that are passed to your JavaScript function. */
declare const objects: vnrt.RuntimeObject[];
declare const eventsFunctionContext: EventsFunctionContext;
/**
 * The harness driving the game in a gameplay test: step frames, simulate
 * the player inputs and inspect the objects of the scene.
 * (Only defined in gameplay test scripts.)
 */
declare const harness: vnrt.gameplayTests.GameplayTestHarness;
`;

/** "A 'return' statement can only be used within a function body": the code is one. */
const returnOutsideFunction = 1108;

/**
 * Syntax errors are reported in both cases; the flag only switches semantic errors and
 * suggestions. Hidden type errors still need one call that goes through, because the ignored codes
 * are not set before it.
 */
export function showTypeErrors({ typescript: { javascriptDefaults } }: Monaco, isShown: boolean): void {
  const options = javascriptDefaults.getDiagnosticsOptions();
  // Setting the options restarts the language service.
  if (options.noSemanticValidation === !isShown && options.diagnosticCodesToIgnore) return;
  javascriptDefaults.setDiagnosticsOptions({
    noSemanticValidation: !isShown,
    noSuggestionDiagnostics: !isShown,
    noSyntaxValidation: false,
    diagnosticCodesToIgnore: [returnOutsideFunction],
  });
}

export async function loadRuntimeTypings({ typescript: { javascriptDefaults } }: Monaco): Promise<void> {
  // The call replaces the whole set of options, hence the spread of the current ones.
  javascriptDefaults.setCompilerOptions({
    ...javascriptDefaults.getCompilerOptions(),
    allowNonTsExtensions: true,
    allowJs: true,
    checkJs: true,
    strict: false,
    // Each editor is a module, or the variables of two code events would collide.
    moduleDetection: 3,
  });
  try {
    javascriptDefaults.addExtraLib(await readRuntimeTypings(), 'vnrt.d.ts');
    // These declarations use types of the vnrt namespace, so they are skipped as well when reading
    // the typings fails.
    javascriptDefaults.addExtraLib(contextDeclarations, 'context.d.ts');
  } catch (error) {
    // The error ends here: code can still be edited without these completions.
    console.info(
      'No VNRT autocompletions for the code editor:',
      error instanceof Error ? error.message : error,
    );
  }
}
