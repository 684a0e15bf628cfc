/*
 * Declares the preferences of guided lessons and reads and writes the progress stored in them.
 * Reading and saving go through the same two keys, the lesson and then the user, so both must fall
 * back to "anonymous" in the same way.
 */
import type { FileMetadataAndStorageProviderName } from '@editor/storage/FileMetadata';
import { msg } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { definePreferences, preference } from '@foundation/preferences/preference';

export interface InAppTutorialProgress {
  step: number;
  /** How much of each chapter is done, from 0 to 100. */
  progress: number[];
  projectData: Record<string, string>;
  fileMetadataAndStorageProviderName?: FileMetadataAndStorageProviderName;
}

interface ProgressOwner {
  tutorialId: string;
  userId?: string | null;
}

export const tutorialPreferences = definePreferences({
  showInAppTutorialDeveloperMode: preference(false, {
    section: 'contributor',
    id: 'show-in-app-tutorial-developer-mode',
    label: msg('Show button to load guided lesson from file and test it'),
    note: isDesktop ? undefined : msg('Only has an effect in the desktop app.'),
  }),
  /** By lesson, then by user id, "anonymous" for a user who isn't signed in. */
  inAppTutorialsProgress: preference<Readonly<Record<string, Record<string, InAppTutorialProgress>>>>({}),
});
const { inAppTutorialsProgress } = tutorialPreferences;

/**
 * An empty user id counts as signed out, too. Undefined means that this user has no progress in
 * the lesson.
 */
export const getTutorialProgress = (
  { get }: Preferences,
  { tutorialId, userId }: ProgressOwner,
): InAppTutorialProgress | undefined => get(inAppTutorialsProgress)[tutorialId]?.[userId || 'anonymous'];

export function saveTutorialProgress(
  { get, setEntry }: Preferences,
  { tutorialId, userId, ...progress }: ProgressOwner & InAppTutorialProgress,
): void {
  // The entry holds all users of the lesson, so the others are copied along; otherwise saving for
  // one would drop them. For a first save this is undefined, which spreads to nothing.
  const others = get(inAppTutorialsProgress)[tutorialId];
  setEntry(inAppTutorialsProgress, tutorialId, { ...others, [userId || 'anonymous']: progress });
}
