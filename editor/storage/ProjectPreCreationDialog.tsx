/*
 * Walks the user through two steps in one dialog: choosing what a game starts from, then filling
 * in its name, location and options. The `beginning` state decides which step is drawn, and
 * clearing it leads back to the choice. Storage, login and cloud space are combined into one
 * condition that guards creation. `create` then builds a setup and hands it to one of two
 * callbacks: an example goes out with the setup alone, while an empty project also gets a size, an
 * orientation and the pixel art flag. Nothing is written here; the parent does the creating and
 * reports through `isProjectOpening` that it is busy.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { CreateAccountOrLoginPrompt } from '@editor/account/CreateAccountOrLoginPrompt';
import type { ExampleShortHeader } from '@editor/services/asset';
import { msg, t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { usePreferences } from '@foundation/preferences/usePreference';
import { hasService } from '@foundation/services/serviceUrls';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Checkbox } from '@ui/fields/Checkbox';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { TextField } from '@ui/fields/TextField';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { isValidateKey } from '@ui/keyboard/keys';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Text } from '@ui/text/Text';
import { Dices } from 'lucide-react';
import { type ReactNode, useContext, useMemo, useState } from 'react';
import { AskAiFormsContext } from './AskAiFormsContext';
import { getBlankBundledExampleShortHeader } from './bundledTemplates';
import { CloudProjectLimitMessage, checkIfHasTooManyCloudProjects } from './cloud/cloudProjectLimit';
import { EmptyStorageProvider } from './EmptyStorageProvider';
import { findLinkedVersion, isStartingPoint, listGamesToRemix, useExamples } from './exampleLibrary';
import { generateRandomProjectName, projectNameMaxLength } from './generateRandomProjectName';
import { EmptyAndStartingPointProjects } from './internal/newProject/EmptyAndStartingPointProjects';
import { ExampleInformation } from './internal/newProject/ExampleInformation';
import { type CustomSize, ResolutionOptions } from './internal/newProject/ResolutionOptions';
import { type ResolutionPresetName, resolutionPresets } from './internal/newProject/resolutionPresets';
import type { NewProjectSetup } from './newProjectSources';
import { storagePreferences } from './preferences';
import { getNewProjectPath } from './projectsFolder';
import type { SaveAsLocation, StorageProvider } from './StorageProvider';
import {
  browserIndexedDBStorageProviderName,
  cloudStorageProviderName,
  localFileStorageProviderName,
} from './storageProviderNames';

/**
 * Made once, outside the component: a component type created during a render would be remounted at
 * the next one.
 */
const RandomIcon = outlineIcon(Dices);

/** What the game starts from, and null while the user chooses. */
type Beginning = 'empty project' | ExampleShortHeader | null;

interface ProjectPreCreationDialogProps {
  /** Chosen before the dialog opened: there is no way back to the other ones then. */
  example?: ExampleShortHeader;
  storageProviders: StorageProvider[];
  /**
   * While true, the fields and buttons are disabled and the dialog can't be dismissed.
   */
  isProjectOpening: boolean;
  onCreateEmptyProject: (setup: NewProjectSetup) => void;
  /**
   * The example may differ from the one first picked, since the pixel art checkbox swaps linked
   * versions.
   */
  onCreateFromExample: (example: ExampleShortHeader, setup: NewProjectSetup) => void;
  onClose: () => void;
  /** Shows what else there is to start from: the store is in a later layer. */
  renderGames?: (games: ExampleShortHeader[], onSelect: (game: ExampleShortHeader) => void) => ReactNode;
}

/** The place that the user chose last. Whoever isn't logged in starts with one that needs no account. */
function getInitialStorageProvider(
  storageProviders: StorageProvider[],
  preferredName: string,
  isLoggedIn: boolean,
): StorageProvider {
  // Finds a provider by name, but only if the user could use it now: disabled ones are skipped,
  // and so are those that need an account while nobody is logged in.
  const find = (name: string) =>
    storageProviders.find(
      ({ internalName, disabled, needUserAuthentication }) =>
        internalName === name && !disabled && (!needUserAuthentication || isLoggedIn),
    );
  // The saved preference counts only when the project service is available.
  const preferred = hasService('project') ? find(preferredName) : undefined;
  // Someone logged out who last chose a provider that needs an account gets the local file if that
  // is offered, then the browser's database. The empty provider comes last, so the result is never
  // undefined.
  return (
    preferred ??
    find(localFileStorageProviderName) ??
    find(browserIndexedDBStorageProviderName) ??
    EmptyStorageProvider
  );
}

/** The name of a game that is remixed stays recognisable. */
const makeName = (example?: ExampleShortHeader): string =>
  generateRandomProjectName(example && !isStartingPoint(example) ? example.name : undefined);

/** Lets the user choose what a new game starts from, its name and its location. */
export function ProjectPreCreationDialog({
  example,
  storageProviders,
  isProjectOpening: isOpening,
  onCreateEmptyProject,
  onCreateFromExample,
  onClose,
  renderGames,
}: ProjectPreCreationDialogProps) {
  // These functions come from a context but are hooks, so they have to be called on every render
  // and never inside a condition.
  const { AskAiStandAloneForm, useIsFormShown, useIsStarting } = useContext(AskAiFormsContext);
  const isAskAiShown = useIsFormShown('new-project-setup-dialog');
  // The hook must stay on the left of `||`. On the right, it would be skipped whenever `isOpening`
  // is true, and React requires the same hooks in each render.
  const isProjectOpening = useIsStarting() || isOpening;
  const { get, set } = usePreferences();
  // Computed once per opened dialog, so the suggested path stays the same across renders even if
  // the preference changes.
  const [newProjectsDefaultFolder] = useState(() =>
    isDesktop ? getNewProjectPath(get(storagePreferences.newProjectsDefaultFolder)) : '',
  );
  // The prop only sets the first value: passing another example later doesn't change the beginning
  // of a dialog that is already open.
  const [beginning, setBeginning] = useState<Beginning>(example ?? null);
  // True once the user asked to see all templates. The AI form and the games to remix are hidden
  // then, which makes this a step of its own for Back.
  const [isListComplete, setIsListComplete] = useState(false);
  const [projectName, setProjectName] = useState(() => makeName(example));
  const [nameError, setNameError] = useState('');
  // Kept apart from the custom size, so trying a preset doesn't lose the numbers that were
  // entered.
  const [resolution, setResolution] = useState<ResolutionPresetName>('desktopMobileLandscape');
  const [customSize, setCustomSize] = useState<CustomSize>(resolutionPresets.custom);
  const [optimizeForPixelArt, setOptimizeForPixelArt] = useState(false);
  const isLoggedIn = useAuthenticatedUser(({ session }) => session !== null);
  // Computed whichever provider is selected, but it blocks creation only for the cloud one.
  const isCloudFull = useAuthenticatedUser(checkIfHasTooManyCloudProjects);
  const examples = useExamples();
  const gamesToRemix = useMemo(() => listGamesToRemix(examples), [examples]);
  // `typeof null` is 'object' too, so the second check is what keeps null out. For an empty
  // project or no choice the result is falsy.
  const findVersion = (relation: 'pixel-art-version' | 'non-pixel-art-version') =>
    typeof beginning === 'object' && beginning && findLinkedVersion(examples, beginning, relation);
  // Looks for the pixel art counterpart of the current beginning, and the next line for the
  // opposite one. Finding the opposite one means that the current beginning is itself the pixel
  // art version.
  const pixelArtVersion = findVersion('pixel-art-version');
  const otherVersion = findVersion('non-pixel-art-version');
  // Evaluated once: logging in while the dialog is open doesn't switch the provider by itself.
  const [storageProvider, setStorageProvider] = useState(() =>
    getInitialStorageProvider(
      storageProviders,
      get(storagePreferences.newProjectsDefaultStorageProviderName),
      isLoggedIn,
    ),
  );
  // Stays null until the provider's chooser reports a location.
  const [saveAsLocation, setSaveAsLocation] = useState<SaveAsLocation | null>(null);

  const canStayUnsaved = !isDesktop;
  // The initial provider never needs a missing login, but the user can still select one that does.
  // A prompt is shown then and creation waits.
  const needsLogin = !!storageProvider.needUserAuthentication && !isLoggedIn;
  const hasNoSpace = storageProvider.internalName === cloudStorageProviderName && isCloudFull;
  // Disables the button and is checked again in `create`, which the keyboard can reach without the
  // button. The empty provider passes only where a project may stay unsaved, which is outside the
  // desktop app.
  const canCreate =
    !isProjectOpening &&
    !needsLogin &&
    !hasNoSpace &&
    (storageProvider !== EmptyStorageProvider || canStayUnsaved);
  // The optional chaining is needed because null also passes the `typeof` check.
  const isBlankExample =
    typeof beginning === 'object' && beginning?.slug === getBlankBundledExampleShortHeader().slug;
  // Either later step can be left: the form, or the full list of templates. An example given by
  // the parent rules out both.
  const canGoBack = !example && (beginning !== null || isListComplete);
  // Shared by `getProjectLocation` and the location chooser, so that what the user sees and what
  // is saved come from the same name and folder.
  const location = { projectName, saveAsLocation, newProjectsDefaultFolder };

  // Goes back one step at a time: from the form to the list it was opened from, and from the full
  // list to the short one.
  const goBack = () => {
    if (beginning) setBeginning(null);
    else setIsListComplete(false);
    // Reads the values of the current render, not those just set. From the form, the name is
    // replaced only if the short list comes next, which drops a name taken from a remixed game.
    // Coming from the full list, the first Back keeps the name and the second one replaces it.
    if (!isListComplete || !beginning) setProjectName(generateRandomProjectName());
  };

  // Runs from the button, from the validate key in the name field and from the dialog's own apply
  // action, so it repeats the checks instead of relying on a disabled button.
  const create = () => {
    if (!canCreate || !beginning) return;
    if (!projectName.trim()) return setNameError(t('Please enter a name for your project.'));
    // A provider that can work out the location itself has the last word, and it is given the
    // chosen one as input. Otherwise the chosen location is used as it is, possibly null.
    const setup: NewProjectSetup = {
      projectName,
      storageProvider,
      saveAsLocation: storageProvider.getProjectLocation?.(location) ?? saveAsLocation,
      creationSource: 'default',
    };
    // Leaves before any size is added, so an example keeps its own resolution.
    if (beginning !== 'empty project') return onCreateFromExample(beginning, setup);
    const preset = resolutionPresets[resolution];
    const size = resolution === 'custom' ? customSize : preset;
    // `||` also replaces a 0: a custom size of 9999 by 600 passes unchanged, while a width of 0 or
    // none becomes the preset's. The orientation always comes from the preset, even for a custom
    // size.
    onCreateEmptyProject({
      ...setup,
      width: size.width || preset.width,
      height: size.height || preset.height,
      orientation: preset.orientation,
      optimizeForPixelArt,
    });
  };

  // Entries in the action lists are falsy when the current step has no such button: the create
  // button needs a beginning, and Back needs a step to return to.
  return (
    <Dialog
      open
      id="project-pre-creation-dialog"
      title={isBlankExample ? t('Start a blank 2D game') : t('Create a new game')}
      maxWidth="md"
      fullHeight={!beginning}
      flexColumnBody
      cannotBeDismissed={isProjectOpening}
      onRequestClose={onClose}
      onApply={create}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} disabled={isProjectOpening} onClick={onClose} />,
        beginning && (
          <DialogPrimaryButton
            key="create"
            id="create-project-button"
            primary
            label={t('Create new game')}
            disabled={!canCreate}
            onClick={create}
          />
        ),
      ]}
      secondaryActions={[
        canGoBack && <FlatButton key="back" label={t('Back')} disabled={isProjectOpening} onClick={goBack} />,
      ]}
    >
      {!beginning && !isListComplete && isAskAiShown && (
        <AskAiStandAloneForm dismissableIdentifier="new-project-setup-dialog" onCloseDialog={onClose} />
      )}
      {!beginning ? (
        <>
          <EmptyAndStartingPointProjects
            title={isAskAiShown ? t('Continue with Human Intelligence') : t('Start from a template')}
            startingPoints={examples.filter(isStartingPoint)}
            disabled={isProjectOpening}
            onSelectEmptyProject={() => setBeginning('empty project')}
            onSelectExampleShortHeader={setBeginning}
            onSeeAll={isListComplete ? undefined : () => setIsListComplete(true)}
          />
          {!isListComplete &&
            renderGames?.(gamesToRemix, (game) => {
              // A remixed game also renames the project after itself. The templates above only set
              // the beginning, so the random name stays.
              setBeginning(game);
              setProjectName(makeName(game));
            })}
        </>
      ) : (
        <ColumnStack noMargin>
          {isBlankExample ? (
            <Text>
              {hasService('asset')
                ? t('It opens an empty 1280x720 2D scene in space, with pictures and sounds ready to use.')
                : t(
                    'It opens an empty 1280x720 2D scene in space, with pictures and sounds ready to use, and shows you the editor button by button.',
                  )}
            </Text>
          ) : (
            typeof beginning === 'object' && <ExampleInformation example={beginning} />
          )}
          {beginning === 'empty project' && (
            <ResolutionOptions
              selectedOption={resolution}
              onSelectOption={setResolution}
              customSize={customSize}
              onChangeCustomSize={setCustomSize}
              disabled={isProjectOpening}
            />
          )}
          <TextField
            autoFocus="desktop"
            fullWidth
            floatingLabelText={t('Project name')}
            value={projectName}
            maxLength={projectNameMaxLength}
            errorText={nameError}
            disabled={isProjectOpening}
            onChange={(_event, text) => {
              // Any edit removes the error, which would otherwise stay until the next attempt.
              setProjectName(text);
              setNameError('');
            }}
            onFocus={({ target }) => target.select()}
            onKeyPress={(event) => isValidateKey(event) && create()}
            endAdornment={
              <IconButton
                size="small"
                edge="end"
                tooltip={msg('Generate random name')}
                disabled={isProjectOpening}
                onClick={() => {
                  // Gives a purely random name, even for a remixed game.
                  setProjectName(generateRandomProjectName());
                  setNameError('');
                }}
              >
                <RandomIcon fontSize="small" />
              </IconButton>
            }
          />
          <SelectField
            fullWidth
            floatingLabelText={t('Where to store this project')}
            value={storageProvider.internalName}
            disabled={isProjectOpening}
            onChange={(_event, _index, name) => {
              // Remembered as soon as it is selected, so the choice lasts even if the dialog is
              // canceled.
              set(storagePreferences.newProjectsDefaultStorageProviderName, name);
              // The choice to stay unsaved carries the empty provider's name, which needn't be in
              // the list; the fallback covers it.
              setStorageProvider(
                storageProviders.find(({ internalName }) => internalName === name) ?? EmptyStorageProvider,
              );
              // The location was chosen for the previous provider and must not be passed to the
              // new one.
              setSaveAsLocation(null);
            }}
          >
            {storageProviders
              .filter((provider) => provider.renderNewProjectSaveAsLocationChooser)
              .map(({ internalName, name, disabled }) => (
                <SelectOption key={internalName} value={internalName} label={name} disabled={disabled} />
              ))}
            {!isDesktop && hasService('project') && (
              <SelectOption
                value="FakeLocalFile"
                label={msg('Save on your computer: download Varnoth desktop app')}
                disabled
              />
            )}
            {canStayUnsaved && (
              <SelectOption
                value={EmptyStorageProvider.internalName}
                label={msg("Don't save this project now")}
              />
            )}
          </SelectField>
          {storageProvider.renderNewProjectSaveAsLocationChooser?.({ ...location, setSaveAsLocation })}
          {needsLogin && (
            <CreateAccountOrLoginPrompt message={t('Create an account to store your project online.')} />
          )}
          {hasNoSpace && <CloudProjectLimitMessage />}
          {(beginning === 'empty project' || pixelArtVersion || otherVersion) && (
            <Checkbox
              label={t('Optimize for Pixel Art')}
              checked={beginning === 'empty project' ? optimizeForPixelArt : !!otherVersion}
              disabled={isProjectOpening}
              onCheck={(_event, isChecked) => {
                // Ticking looks for the pixel art version and unticking for the other one.
                const version = isChecked ? pixelArtVersion : otherVersion;
                // For an example the swap itself moves the checkbox, because its state is derived
                // from the versions linked to the new beginning. An empty project has no versions,
                // so the flag is stored instead.
                if (version) setBeginning(version);
                else setOptimizeForPixelArt(isChecked);
              }}
            />
          )}
        </ColumnStack>
      )}
    </Dialog>
  );
}
