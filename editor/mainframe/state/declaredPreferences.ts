import { aiPreferences } from '@editor/ai/preferences';
import { codeEditorPreferences } from '@editor/code-editor/preferences';
import { exportPreferences } from '@editor/export/preferences';
import { gamesDashboardPreferences } from '@editor/games-dashboard/preferences';
import { homePreferences } from '@editor/home/preferences';
import { instructionPreferences } from '@editor/instructions/preferences';
import { objectPreferences } from '@editor/objects/preferences';
import { platformPreferences } from '@editor/platform/preferences';
import { previewPreferences } from '@editor/preview/preferences';
import { resourcePreferences } from '@editor/resources/preferences';
import { scenePreferences } from '@editor/scene/preferences';
import { storagePreferences } from '@editor/storage/preferences';
import { storePreferences } from '@editor/stores/preferences';
import { tutorialPreferences } from '@editor/tutorials/preferences';
import type { Preference } from '@foundation/preferences/preference';
import { uiPreferences } from '@ui/preferences';
import { themePreferences } from '@ui/themes/preferences';
import { framePreferences } from './preferences';

/** What the subsystems declare. The preferences dialog shows them in this order. */
export const declaredPreferences: readonly Preference<unknown>[] = [
  homePreferences,
  themePreferences,
  framePreferences,
  uiPreferences,
  storagePreferences,
  aiPreferences,
  storePreferences,
  instructionPreferences,
  codeEditorPreferences,
  previewPreferences,
  exportPreferences,
  scenePreferences,
  objectPreferences,
  resourcePreferences,
  tutorialPreferences,
  platformPreferences,
  gamesDashboardPreferences,
].flatMap((preferences): Preference<unknown>[] => Object.values(preferences));
