/*
 * Renders the main tab of the project properties: public info, packaging, old behaviors,
 * rendering, file layout and resource loading. Nothing here touches the project or holds state.
 * The fields show values from `properties` and report edits as small patches through `onChange`,
 * and the new values come back as props on the next render. Most fields get both ends from
 * `binder`, while those whose choices don't match a single stored value translate by hand.
 * Warnings and error texts are computed from the current values and inform the user without
 * holding back a change.
 */
import { isValidPackageName } from '@editor/project/gamePropertiesChecks';
import { ChoiceField, FlagField, NumberField } from '@editor/properties/valueFields';
import { getHelpLink } from '@foundation/helpLinks';
import { msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { DismissableNoticeMessage } from '@ui/status/DismissableNoticeMessage';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';
import { PublicGameProperties } from '../PublicGameProperties';
import type { ProjectProperties } from './projectProperties';

interface TabProps {
  properties: ProjectProperties;
  /**
   * Receives a patch with just the changed keys, so the owner has to merge it into its copy and
   * not replace the copy with it.
   */
  onChange(changes: Partial<ProjectProperties>): void;
}

/**
 * Makes a `bind` function for one render's props. `bind('version')` gives the `value` and
 * `onChange` that a field takes by spreading, and the generic key ties both to the type of that
 * property, so a number can't be reported for a text. The values are captured when the props are
 * passed in, so a new `bind` has to be made on each render; an older one would compare with
 * outdated values.
 */
const binder =
  ({ properties, onChange }: TabProps) =>
  <Key extends keyof ProjectProperties>(key: Key) => ({
    value: properties[key],
    onChange: (value: ProjectProperties[Key]) => {
      // Drops reports that change nothing, such as a field that hands back the text it was given.
      // The comparison is by identity, so an array like `authorIds` counts as changed whenever a
      // new array is passed, even with the same entries.
      if (value !== properties[key]) onChange({ [key]: value });
    },
  });

/**
 * Gives the sections of this tab the same title style and spacing, including those made by the two
 * helper components further down.
 */
const Block = ({ title, children }: { title: string; children: ReactNode }) => (
  <ColumnStack noMargin>
    <Text size="block-title">{title}</Text>
    {children}
  </ColumnStack>
);

/**
 * Lays out the sections in order and handles the values that need more than a plain binding. An
 * invalid package name gets an error text, yet it is still passed on to `onChange`, so this field
 * can't be relied on to keep one out. The two old-behavior sections exist only while their flag is
 * true: switching patches the flag to false, the section disappears on the next render, and this
 * tab offers no control to turn it on again. The file type choice turns the boolean
 * `isFolderProject` into two named options and back.
 */
export function GamePropertiesTab(props: TabProps) {
  const { properties, onChange } = props;
  // The name and description are trimmed before they are compared and reported: typing " Moon "
  // over "Moon" reports nothing. The description is also compared untrimmed first. Without that, a
  // stored description that ends with a line break would be reported as changed when the field
  // merely returns it as it was.
  const bind = binder(props);
  return (
    <ColumnStack noMargin>
      <Block title={t('Game Info')}>
        <PublicGameProperties
          {...properties}
          setName={(name) => bind('name').onChange(name.trim())}
          setDescription={(text) =>
            text !== properties.description && bind('description').onChange(text.trim())
          }
          setAuthorIds={bind('authorIds').onChange}
          setAuthorUsernames={bind('authorUsernames').onChange}
          setOrientation={bind('orientation').onChange}
        />
      </Block>
      <Block title={t('Packaging')}>
        <SemiControlledTextField
          {...bind('packageName')}
          fullWidth
          floatingLabelText={t('Package name (for iOS and Android)')}
          hintText="com.example.mygame"
          errorText={
            !isValidPackageName(properties.packageName) &&
            t(
              'The package name is containing invalid characters or not following the convention "xxx.yyy.zzz" (numbers allowed after a letter only).',
            )
          }
        />
        <SemiControlledTextField
          {...bind('version')}
          fullWidth
          floatingLabelText={t('Version number (X.Y.Z)')}
          hintText="1.0.0"
        />
        <SemiControlledTextField
          {...bind('author')}
          fullWidth
          floatingLabelText={t('Publisher name')}
          translatableHintText={msg('Your name')}
          helperMarkdownText={t(
            'This will be used when packaging and submitting your application to the stores.',
          )}
        />
      </Block>
      {properties.useDeprecatedZeroAsDefaultStringVariable && (
        <OldBehaviorBlock
          title={t('Default value of string variables')}
          explanation={t(
            'String variables with no value set now default to an empty string ("") instead of "0". This game was created before this change, so Varnoth maintains the old behavior: unset string variables default to "0". It\'s recommended that you switch to the new behavior and update any variables or conditions relying on "0" as a default.',
          )}
          buttonLabel={t('Switch to empty string ("") as default for string variables')}
          question={t(
            'Make sure to verify your events and variables that may rely on string variables defaulting to "0". Do you want to continue (recommended)?',
          )}
          onSwitch={() => onChange({ useDeprecatedZeroAsDefaultStringVariable: false })}
        />
      )}
      {properties.useDeprecatedZeroAsDefaultZOrder && (
        <OldBehaviorBlock
          title={t('Z Order of objects created from events')}
          explanation={t(
            "When you create an object using an action, Varnoth now sets the Z order of the object to the maximum value that was found when starting the scene for each layer. This allow to make sure that objects that you create are in front of others. This game was created before this change, so Varnoth maintains the old behavior: newly created objects Z order is set to 0. It's recommended that you switch to the new behavior by clicking the following button.",
          )}
          buttonLabel={t('Switch to create objects with the highest Z order of the layer')}
          question={t(
            "Make sure to verify all your events creating objects, and optionally add an action to set the Z order back to 0 if it's important for your game. Do you want to continue (recommended)?",
          )}
          onSwitch={() => onChange({ useDeprecatedZeroAsDefaultZOrder: false })}
        />
      )}
      <RenderingBlock {...props} />
      <Block title={t('Project files')}>
        <ChoiceField
          label={t('Project file type')}
          note={t(
            "Note that this option will only have an effect when saving your project on your computer's filesystem from the desktop app. Read about [using Git or GitHub with projects in multiple files]({url}).",
            { url: getHelpLink('/tutorials/version-control') },
          )}
          choices={{
            'single-file': msg('Single file (default)'),
            'folder-project': msg('Multiple files, saved in folder next to the main file'),
          }}
          value={properties.isFolderProject ? 'folder-project' : 'single-file'}
          onChange={(choice) => onChange({ isFolderProject: choice === 'folder-project' })}
        />
      </Block>
      <Block title={t('Resources loading')}>
        <ChoiceField
          {...bind('sceneResourcesPreloading')}
          label={t('Background preloading of scene resources')}
          note={t('This can be customized for each scene in the scene properties dialog.')}
          choices={{ 'at-startup': msg('Preload at startup (default)'), never: msg("Don't preload") }}
        />
        <ChoiceField
          {...bind('sceneResourcesUnloading')}
          label={t('Unloading of scene resources')}
          choices={{ never: msg('Never unload (default)'), 'at-scene-exit': msg('Unload at scene exit') }}
        />
      </Block>
    </ColumnStack>
  );
}

interface OldBehaviorBlockProps {
  title: string;
  explanation: string;
  buttonLabel: string;
  question: string;
  /**
   * Runs only after the question is confirmed. It has to clear the flag that makes the caller
   * render the block, or the block would stay.
   */
  onSwitch(): void;
}

/**
 * Explains an old behavior that the game still has and offers a one-way switch to the new one. The
 * confirmation answers synchronously, so `onSwitch` runs within the same click, or not at all if
 * the user declines. As a `const` it isn't usable until the module has been evaluated to this
 * point, which is fine for the tab above because it only refers to it while rendering.
 */
const OldBehaviorBlock = ({ title, explanation, buttonLabel, question, onSwitch }: OldBehaviorBlockProps) => (
  <Block title={title}>
    <NoticeMessage kind="info">{explanation}</NoticeMessage>
    <RaisedButton
      label={buttonLabel}
      onClick={() => EditorWindow.showConfirmDialog(question) && onSwitch()}
    />
  </Block>
);

/**
 * Groups the settings for resolution, frame rate and drawing. Some fields depend on others:
 * runtime adaptation is disabled while the game size is left unchanged, but its stored value is
 * kept. The frame rate warnings have exact limits. A maximum of 30 warns, while 60 doesn't, and 0
 * doesn't either because it means unlimited. A minimum of 19 warns and 20 doesn't. The notices
 * about nearest scaling and pixel rounding follow their own settings and can appear together.
 */
function RenderingBlock(props: TabProps) {
  const { properties, onChange } = props;
  const bind = binder(props);
  // One choice stands for two stored properties. This picks the option for when antialiasing is
  // on; a mode of "none" overrides it with "never", whatever the mobile flag says. The way back
  // writes both properties in a single patch, so they can't get out of step: "always" gives "MSAA"
  // and true, "notOnMobile" gives "MSAA" and false, and "never" gives "none" and false.
  const antialiasingOn = properties.isAntialisingEnabledOnMobile ? 'always' : 'notOnMobile';
  return (
    <Block title={t('Resolution and rendering')}>
      <ResponsiveRowStack noMargin>
        <NumberField
          {...bind('gameResolutionWidth')}
          id="game-resolution-width"
          label={t('Game resolution width')}
          isInteger
          min={1}
        />
        <NumberField
          {...bind('gameResolutionHeight')}
          id="game-resolution-height"
          label={t('Game resolution height')}
          isInteger
          min={1}
        />
      </ResponsiveRowStack>
      <ChoiceField
        {...bind('sizeOnStartupMode')}
        id="game-resolution-resize-mode"
        label={t('Game resolution resize mode (fullscreen or window)')}
        choices={{
          '': msg('No changes to the game size'),
          scaleOuter: msg('Extend width or height to fill screen (without cropping the game area)'),
          adaptWidth: msg('Adjust width to fill screen (extend or crop)'),
          adaptHeight: msg('Adjust height to fill screen (extend or crop)'),
        }}
      />
      <FlagField
        {...bind('adaptGameResolutionAtRuntime')}
        label={t('Update resolution during the game to fit the screen or window size')}
        disabled={properties.sizeOnStartupMode === ''}
      />
      <ResponsiveRowStack noMargin>
        <NumberField {...bind('minFPS')} label={t('Minimum FPS')} isInteger />
        <NumberField {...bind('maxFPS')} label={t('Maximum FPS (0 for unlimited)')} isInteger />
      </ResponsiveRowStack>
      {properties.maxFPS > 0 && properties.maxFPS < 60 && (
        <DismissableNoticeMessage identifier="maximum-fps-too-low" kind="warning">
          {t(
            'Most monitors have a refresh rate of 60 FPS. Setting a maximum number of FPS under 60 will force the game to skip frames, and the real number of FPS will be way below 60, making the game laggy and impacting the gameplay negatively. Consider putting 60 or more for the maximum number or FPS, or disable it by setting 0.',
          )}
        </DismissableNoticeMessage>
      )}
      {properties.minFPS < 20 && (
        <DismissableNoticeMessage identifier="minimum-fps-too-low" kind="warning">
          {t(
            'Setting the minimum number of FPS below 20 will increase a lot the time that is allowed between the simulation of two frames of the game. If case of a sudden slowdown, or on slow computers, this can create buggy behaviors like objects passing beyond a wall. Consider setting 20 as the minimum FPS.',
          )}
        </DismissableNoticeMessage>
      )}
      <ChoiceField
        {...bind('scaleMode')}
        label={t('Scale mode (also called "Sampling")')}
        choices={{
          linear: msg('Linear (antialiased rendering, good for most games)'),
          nearest: msg('Nearest (no antialiasing, good for pixel perfect games)'),
        }}
      />
      <FlagField
        {...bind('pixelsRounding')}
        label={t('Round pixels when rendering, useful for pixel perfect games.')}
      />
      {properties.scaleMode === 'nearest' && (
        <DismissableNoticeMessage identifier="use-non-smoothed-textures" kind="info">
          {t(
            'To obtain the best pixel-perfect effect possible, go in the resources editor and disable the Smoothing for all images of your game. It will be done automatically for new images added from now.',
          )}
        </DismissableNoticeMessage>
      )}
      {properties.pixelsRounding && (
        <DismissableNoticeMessage identifier="use-pixel-rounding" kind="info">
          {t('To avoid flickering on objects followed by the camera, use sprites with even dimensions.')}
        </DismissableNoticeMessage>
      )}
      <ChoiceField
        label={t('Antialising for 3D')}
        choices={{ notOnMobile: msg('Not on mobile'), always: msg('Always'), never: msg('Never') }}
        value={properties.antialiasingMode === 'none' ? 'never' : antialiasingOn}
        onChange={(choice) =>
          onChange({
            antialiasingMode: choice === 'never' ? 'none' : 'MSAA',
            isAntialisingEnabledOnMobile: choice === 'always',
          })
        }
      />
    </Block>
  );
}
