/*
 * Shows a picker for each project icon and can fill all of them from one picture. `resourceNames`
 * runs parallel to `projectIcons`, so an index means the same icon in both. Generating passes the
 * picture to `generateIcons` inside `overwriteFiles` and reports the complete new list through
 * `onChange`, while a single picker reports a copy of the list with one entry replaced.
 */
import type { Project } from '@core/library';
import { ResourceSelectorWithThumbnail } from '@editor/pickers/resources/ResourceSelectorWithThumbnail';
import { useFindDialogFiles } from '@editor/project/edits/cancelableFiles';
import { overwriteFiles } from '@editor/resources/overwriteFiles';
import { useResourceManagementProps } from '@editor/resources/ResourceManagementContext';
import {
  browserIndexedDBStorageProviderName,
  urlStorageProviderName,
} from '@editor/storage/storageProviderNames';
import { i18n, msg, t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useRef, useState } from 'react';
import {
  generatedIconNames,
  generateIcons,
  type IconResourceNames,
  type ProjectIcon,
  projectIcons,
  splashScreenIcon,
} from './projectIcons';

/**
 * The titles are message descriptors that are translated when rendered. `newName` is the start of
 * a resource name, to which `describeIcon` adds the size.
 */
const platforms = {
  desktop: {
    title: msg('Desktop (Windows, macOS and Linux) icon'),
    label: 'Desktop',
    newName: 'DesktopIcon',
  },
  android: {
    title: msg('Android icons and Android 12+ splashscreen'),
    label: 'Android',
    newName: 'AndroidIcon',
  },
  ios: { title: msg('iOS (iPhone and iPad) icons'), label: 'iOS', newName: 'IosIcon' },
};

const splashScreenGuideUrl = 'https://developer.android.com/develop/ui/views/launch/splash-screen#dimensions';

function describeIcon(icon: ProjectIcon) {
  const { label, newName } = platforms[icon.platform];
  // Compares by identity, so `projectIcons` must contain this very object and not a copy. Other
  // icons get generic texts: size 192 on Android gives "Android icon (192x192 px)" and the name
  // "AndroidIcon192".
  if (icon !== splashScreenIcon)
    return {
      floatingLabelText: `${label} icon (${icon.size}x${icon.size} px)`,
      defaultNewResourceName: newName + icon.size,
    };
  // The label names the visible part, not the file's size: 864 px less a border of 144 px on both
  // sides leaves 576 px.
  return {
    floatingLabelText: t('Android 12+ splashscreen icon (576x576 px)'),
    defaultNewResourceName: 'AndroidSplashscreenIcon',
    helperMarkdownText: t(
      'The image should be at least 864x864px, and the logo must fit [within a circle of 576px]({url}). Transparent borders are automatically added when generated to help ensure the logo is not cropped.',
      { url: splashScreenGuideUrl },
    ),
  };
}

interface ProjectIconsEditorProps {
  project: Project;
  resourceNames: IconResourceNames;
  onChange(resourceNames: IconResourceNames): void;
}

/** Generated resources are added to the project at once; which icon uses which is up to the caller to store. */
export function ProjectIconsEditor({ project, resourceNames, onChange }: ProjectIconsEditorProps) {
  const { getStorageProvider, onFetchNewlyAddedResources } = useResourceManagementProps();
  const { showAlert } = useAlertDialogs();
  const findDialog = useFindDialogFiles();
  const fileInput = useRef<HTMLInputElement>(null);
  const [isGenerating, setIsGenerating] = useState(false);

  async function generate(input: HTMLInputElement) {
    // Has to be taken before the input is cleared, which also empties its file list.
    const picture = input.files?.[0];
    // Lets the same file be chosen again.
    input.value = '';
    // Returns before the flag is set; otherwise the controls would stay disabled.
    if (!picture) return console.error("Could't find selected file. Aborting icon generation.");
    // Disables the button and the pickers, so that no single choice is made that the generated
    // list would then replace.
    setIsGenerating(true);
    try {
      const { internalName } = getStorageProvider();
      // For the two providers listed, `storeIcons` skips its check that files stored earlier are
      // stored again.
      const storage = {
        keepsPageFiles: [browserIndexedDBStorageProviderName, urlStorageProviderName].includes(internalName),
        storeFiles: onFetchNewlyAddedResources,
      };
      // Passed on as a function, so nothing is generated until `overwriteFiles` calls it.
      const makeIcons = () => generateIcons(project, picture, storage);
      // `onChange` is reached only after everything has succeeded. On an error the caller keeps
      // its former names.
      onChange(await overwriteFiles(project, generatedIconNames, findDialog(), makeIcons, (names) => names));
    } catch (error) {
      console.error('[ProjectIconsEditor] Unable to generate the icons:', error);
      // Not awaited, so the controls are enabled again while the alert is still open.
      void showAlert(
        failureAlert(
          msg('Some icons could not be generated.'),
          error,
          msg('An error occurred while generating some icons. Verify that the image is valid and try again.'),
        ),
      );
    } finally {
      setIsGenerating(false);
    }
  }

  return (
    <ColumnStack noMargin>
      <input ref={fileInput} type="file" hidden onChange={(event) => generate(event.currentTarget)} />
      <NoticeMessage
        kind="info"
        renderRightButton={() => (
          <RaisedButton
            primary
            label={t('Choose file')}
            disabled={isGenerating}
            onClick={() => fileInput.current?.click()}
          />
        )}
      >
        {t('Generate all your icons from 1 file')}
      </NoticeMessage>
      {projectIcons.flatMap((icon, index) => [
        icon.platform !== projectIcons[index - 1]?.platform && (
          <Text key={icon.platform} size="sub-title">
            {i18n._(platforms[icon.platform].title)}
          </Text>
        ),
        <ResourceSelectorWithThumbnail
          key={`${icon.platform}-${icon.key}`}
          {...describeIcon(icon)}
          project={project}
          resourceKind="image"
          resourceName={resourceNames[index] ?? ''}
          disabled={isGenerating}
          onChange={(name) => onChange(resourceNames.with(index, name))}
        />,
      ])}
    </ColumnStack>
  );
}
