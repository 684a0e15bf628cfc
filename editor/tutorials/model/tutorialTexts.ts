/*
 * Translates a lesson text first and fills in its `$(key)` placeholders afterwards, so
 * translations can move them freely.
 */
import type { Project } from '@core/library';
import { getInstanceCountOfObject } from '@editor/project/objects/instances';
import { i18n } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import type { InAppTutorialProjectData, TranslatedText } from './InAppTutorial';

const countPrefix = 'instancesCount:';

/** Returns the text in the user's language, with the names and numbers that `$(key)` stands for. */
export function interpolateTutorialText(
  text: TranslatedText | undefined,
  data: InAppTutorialProjectData,
  project: Project | null,
): string {
  if (!text) return '';
  const { messageByLocale, messageDescriptor } = text;
  const translated = messageByLocale
    ? selectLocalizedText(i18n, messageByLocale)
    : typeof messageDescriptor === 'string'
      ? i18n._(messageDescriptor, data)
      : messageDescriptor
        ? i18n._({ ...messageDescriptor, values: data })
        : '';

  // Counts are taken from the first scene of the project only.
  const scene = project?.layouts[0];
  const getValue = (key: string): string | undefined => {
    if (!key.startsWith(countPrefix)) return data[key];
    const objectName = data[key.slice(countPrefix.length)];
    return objectName && scene
      ? String(getInstanceCountOfObject(scene.getInitialInstances(), objectName))
      : undefined;
  };
  // What has no value, or an empty one, keeps its placeholder visible. A count of 0 is shown,
  // since it is already the non-empty string "0". With the hero "Anna", `$(hero)` becomes "Anna".
  return translated.replace(/\$\(([\w:]+)\)/g, (placeholder, key: string) => getValue(key) || placeholder);
}
