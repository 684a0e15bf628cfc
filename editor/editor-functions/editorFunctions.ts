/** The tables of all tools. Agents see them in this order. */
import type { EditorFunction, ProjectlessEditorFunction } from './model/EditorFunction';
import { aiServiceTools, getGameStarterSummary } from './tools/aiServiceTools';
import { changeGameplayTests } from './tools/changeGameplayTests';
import { initializeProject } from './tools/initializeProject';
import { runGameplayTest } from './tools/runGameplayTest';
import { makeRunScript } from './tools/runScript';

/** The tools that need an open project. One tool may have several names. */
export const editorFunctions: Readonly<Record<string, EditorFunction>> = {
  run_script: makeRunScript(() => editorFunctions),

  // Objects and behaviors

  // Instances

  // Events

  // Scenes, the project and variables

  // Extensions

  // Gameplay tests
  run_gameplay_test: runGameplayTest,
  change_gameplay_tests: changeGameplayTests,

  ...aiServiceTools,
};

export const projectlessEditorFunctions: Readonly<Record<string, ProjectlessEditorFunction>> = {
  initialize_project: initializeProject,
  get_game_starter_summary: getGameStarterSummary,
};

/** Names come from outside, and "constructor" is no tool. */
export const findTool = <Tool>(table: Readonly<Record<string, Tool>>, name: string): Tool | undefined =>
  Object.hasOwn(table, name) ? table[name] : undefined;
