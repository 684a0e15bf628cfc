/*
 * Edits a Spine object: its resource, scale, default skin and animations. The skeleton is loaded
 * from the chosen resource, and its skins and animations become the choices offered, so those
 * sections stay hidden until there is data. Loading problems and a mismatched export version
 * appear as notices. Choices are written into the configuration, followed by a report to the host
 * and a new render. An effect also replaces a skin that the loaded skeleton doesn't have.
 */
import type { Project, SpineObjectConfiguration } from '@core/library';
import { CanvasResourcesLoader, type SpineDataResult } from '@editor/rendering/CanvasResourcesLoader';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useEffect } from 'react';
import { ClipAnimationsList } from './ClipAnimationsList';
import type { ObjectEditorProps } from './ObjectEditorProps';
import { PropertyNumberField, PropertyResourceField } from './propertyFields';

/**
 * Opened outside the editor, from the button of the license notice.
 */
const purchaseUrl = 'https://esotericsoftware.com/spine-purchase';

/**
 * The `Record` type makes the compiler ask for a text when a new reason is added. The entries are
 * functions so that the translation happens at render and can include the error message; reasons
 * that explain themselves ignore it.
 */
const errorTexts: Record<NonNullable<SpineDataResult['loadingErrorReason']>, (error: string) => string> = {
  'invalid-spine-resource': () => t('The selected resource is not a proper Spine resource.'),
  'missing-texture-atlas-name': () => t('Missing texture atlas name in the Spine file.'),
  'spine-resource-loading-error': (error) =>
    t('Error while loading the Spine resource ( {error} ).', { error }),
  'invalid-atlas-resource': () => t("The Atlas embedded in the Spine file can't be located."),
  'missing-texture-resources': () => t('Missing texture for an atlas in the Spine file.'),
  'atlas-resource-loading-error': (error) =>
    t('Error while loading the Spine Texture Atlas resource ( {error} ).', { error }),
};

/** Null without a resource, and while it loads. */
function useSpineData(project: Project, resourceName: string): SpineDataResult | null {
  // Without a resource name, nothing is requested. A change of project or name loads again.
  const { value, refresh } = useLoaded(
    async () => (resourceName ? CanvasResourcesLoader.getSpineData(project, resourceName) : null),
    [project, resourceName],
  );
  // The skeleton may be exported again while the editor is open.
  useEffect(() => CanvasResourcesLoader.subscribeToLoads(() => void refresh()), [refresh]);
  // Turns a value that isn't there yet into null, so callers have a single empty case.
  return value ?? null;
}

export function SpineEditor(props: ObjectEditorProps<SpineObjectConfiguration>) {
  const { objectConfiguration: configuration, project } = props;
  const forceUpdate = useForceUpdate();
  // The empty object lets all three be undefined while there is no data, so the code below needs
  // no separate loading state.
  const { skeletonData, loadingError, loadingErrorReason } =
    useSpineData(project, configuration.getSpineResourceName()) ?? {};
  // Compared by its start with 4.2 below: 4.2.33 passes, 4.1.24 shows the warning, and an unknown
  // version shows nothing.
  const spineVersion = skeletonData?.version;
  // Empty until the skeleton is loaded, which also keeps the fallback below from choosing
  // anything.
  const skinNames = skeletonData?.skins.map(({ name }) => name) ?? [];
  const animationNames = skeletonData?.animations.map(({ name }) => name) ?? [];

  // Used after each write made here, since neither the host nor React can see a change inside the
  // configuration.
  const onChanged = () => {
    props.onObjectUpdated?.();
    forceUpdate();
  };
  // The effect below lists this function as a dependency, so it has to keep its identity; a new
  // function at each render would run the effect each time.
  const setSkin = useStableCallback((name: string) => {
    configuration.updateProperty('skinName', name);
    onChanged();
  });
  // Undefined when the stored skin exists or when there are no skins. With the skins `default` and
  // `red` and a stored `blue`, it is `default`; once that is stored, the next render gives
  // undefined and the correction stops.
  const fallbackSkin = skinNames.includes(configuration.getSkinName()) ? undefined : skinNames[0];
  // Done in an effect because it writes to the configuration and notifies the host, which must not
  // happen during a render. It counts as an edit, although the user chose nothing.
  useEffect(() => {
    if (fallbackSkin !== undefined) setSkin(fallbackSkin);
  }, [fallbackSkin, setSkin]);

  return (
    <ColumnStack noMargin>
      {props.renderObjectNameField?.()}
      <NoticeMessage
        kind="warning"
        renderRightButton={() => (
          <FlatButton
            style={{ whiteSpace: 'nowrap' }}
            label={t('Purchase Spine')}
            onClick={() => EditorWindow.openExternalURL(purchaseUrl)}
          />
        )}
      >
        {t('You must own a Spine license to publish a game with a Spine object.')}
      </NoticeMessage>
      <PropertyResourceField
        objectConfiguration={configuration}
        propertyName="spineResourceName"
        project={project}
        projectScopedContainersAccessor={props.projectScopedContainersAccessor}
        onChange={() => {
          // The animations were set up for the previous skeleton and may name clips that the new
          // one lacks. They go before the report, so the host sees the new resource and the
          // emptied list together.
          configuration.removeAllAnimations();
          onChanged();
        }}
      />
      {loadingErrorReason && (
        <NoticeMessage kind="error">
          {errorTexts[loadingErrorReason](loadingError?.message ?? t('Unknown error'))}
        </NoticeMessage>
      )}
      {spineVersion && !spineVersion.startsWith('4.2') && (
        <NoticeMessage kind="warning">
          {t(
            'This Spine resource was exported with Spine {spineVersion}. The runtime requires data exported from Spine 4.2. Animations may not work correctly — please re-export from Spine 4.2.',
            { spineVersion },
          )}
        </NoticeMessage>
      )}
      <Text size="block-title">{t('Default size')}</Text>
      <PropertyNumberField objectConfiguration={configuration} propertyName="scale" onChange={onChanged} />
      {skinNames.length > 0 && (
        <>
          <Text size="block-title">{t('Skins')}</Text>
          <SelectField
            id="skin-name-field"
            fullWidth
            floatingLabelText={t('Default skin')}
            translatableHintText={msg('Choose a skin')}
            value={configuration.getSkinName()}
            onChange={(_event, _index, name) => setSkin(name)}
          >
            {skinNames.map((name) => (
              <SelectOption key={name} value={name} label={name} shouldNotTranslate />
            ))}
          </SelectField>
        </>
      )}
      {animationNames.length > 0 && (
        <>
          <Text size="block-title">{t('Animations')}</Text>
          <ClipAnimationsList
            editorProps={props}
            sources={animationNames}
            makeAnimation={() => new vn.SpineAnimation()}
            texts={{
              sourceLabel: t('Spine animation name'),
              emptyDescription: t('Import one or more animations that are available in this Spine file.'),
              nothingToScan: msg('Every animation from the Spine file is already in the list.'),
            }}
          />
        </>
      )}
    </ColumnStack>
  );
}
