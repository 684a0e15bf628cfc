import type { Project } from '@core/library';
import { makeTextFinder } from '@core/tables/textSearch';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { getAllResources } from '@editor/resources/getAllResources';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { isDefaultFont } from '@editor/resources/resourceKinds';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { FlatButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { AutocompleteField, type AutocompleteFieldHandle } from '@ui/fields/AutocompleteField';
import { findMeantName, type Suggestion } from '@ui/fields/suggestions';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';
import { AddIcon, BrushIcon, CloseIcon } from '@ui/icons/icons';
import { type CSSProperties, type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { AudioResourcePlayButton } from './internal/AudioResourcePlayButton';
import { type ResourceFieldAction, useResourceField } from './internal/useResourceField';

/** The list isn't virtualized: with thousands of resources, users type more of the name. */
const maxSuggestions = 100;

export type ResourceSelectorHandle = Pick<AutocompleteFieldHandle, 'focus'>;

export interface ResourceSelectorProps {
  project: Project;
  /** In extensions, parameters and properties can be named too. Without it, only the resources of the project. */
  projectScopedContainersAccessor?: ProjectScopedContainersAccessor;
  resourceKind: string;
  /** A second kind whose names are accepted. */
  fallbackResourceKind?: string;
  initialResourceName: string;
  defaultNewResourceName?: string;
  /** Only called with a name that exists, or with none. */
  onChange(resourceName: string): void;
  canBeReset?: boolean;
  disabled?: boolean;
  floatingLabelText?: ReactNode;
  helperMarkdownText?: string | null;
  hintText?: string | MessageDescriptor;
  fullWidth?: boolean;
  margin?: 'none' | 'dense';
  style?: CSSProperties;
  id?: string;
  onRequestClose?(): void;
  onApply?(): void;
  ref?: Ref<ResourceSelectorHandle>;
}

function getKnownNames(props: ResourceSelectorProps): Set<string> {
  const containers = props.projectScopedContainersAccessor?.get().getResourcesContainersList().containers ?? [
    props.project.getResourcesManager(),
  ];
  const kinds = [props.resourceKind, ...(props.fallbackResourceKind ? [props.fallbackResourceKind] : [])];
  const resources = containers.flatMap((container) =>
    kinds.flatMap((kind) => getAllResources(container, kind)),
  );
  return new Set(resources.map(({ name }) => name));
}

/** A field for the name of a resource, which can be typed, chosen from a source or made in an external editor. */
export function ResourceSelector(props: ResourceSelectorProps) {
  const { project, initialResourceName, disabled } = props;
  const field = useRef<AutocompleteFieldHandle>(null);
  useImperativeHandle(props.ref, () => ({ focus: (options) => field.current?.focus(options) }));

  const [given, setGiven] = useState(initialResourceName);
  /** The last name that was reported. */
  const [resourceName, setResourceName] = useState(initialResourceName);
  /** What was entered in its place, when there is no such resource. */
  const [unknownName, setUnknownName] = useState<string | null>(null);
  const [typedText, setTypedText] = useState<string | null>(null);
  const [areSourcesRequested, setAreSourcesRequested] = useState(false);
  if (given !== initialResourceName) {
    setGiven(initialResourceName);
    setResourceName(initialResourceName);
    setUnknownName(null);
  }

  const { report, sourceActions, editorActions, externalEditorDialog } = useResourceField({
    ...props,
    resourceName,
    onChange(name) {
      setResourceName(name);
      setUnknownName(null);
      setTypedText(null);
      field.current?.forceInputValueTo(name);
      props.onChange(name);
    },
  });

  const knownNames = getKnownNames(props);
  const value = unknownName ?? resourceName;
  const isMissing = value !== '' && !knownNames.has(value) && !isDefaultFont(props.resourceKind, value);
  const enter = (text: string) => {
    if (text === value) return;
    const name = findMeantName(knownNames, text) ?? text;
    const isAccepted = name === '' || name === resourceName || knownNames.has(name);
    setUnknownName(isAccepted ? null : name);
    if (isAccepted) report(name);
  };

  const getSuggestions = (): Suggestion[] => {
    const text = typedText ?? value;
    if (text && !areSourcesRequested)
      return [...knownNames]
        .filter(makeTextFinder(text))
        .slice(0, maxSuggestions)
        .map((name) => ({ text: name, value: name }));
    return [
      ...sourceActions.map(({ displayName, click }) => ({
        translatableValue: displayName,
        renderIcon: () => <AddIcon fontSize="small" />,
        onClick: click,
      })),
      { type: 'separator' },
      { translatableValue: msg('Or start typing...'), disabled: true },
    ];
  };

  return (
    <TextFieldWithButtonRow
      margin={props.margin}
      noFloatingLabelText={!props.floatingLabelText}
      renderTextField={() => (
        <AutocompleteField
          ref={field}
          id={props.id}
          value={value}
          onChange={enter}
          onInputValueChange={(text) => {
            setTypedText(text);
            setAreSourcesRequested(false);
          }}
          onBlur={() => {
            setTypedText(null);
            setAreSourcesRequested(false);
          }}
          completesTypedText
          dataSource={getSuggestions()}
          errorText={isMissing ? t('This resource does not exist in the game') : null}
          disabled={disabled}
          floatingLabelText={props.floatingLabelText}
          helperMarkdownText={props.helperMarkdownText}
          hintText={props.hintText}
          fullWidth={props.fullWidth}
          margin={props.margin}
          style={{ flex: 1, minWidth: 120 }}
          textFieldStyle={props.style}
          onRequestClose={props.onRequestClose}
          onApply={props.onApply}
        />
      )}
      renderButton={(style) => (
        <div style={{ display: 'flex', alignItems: 'center', gap: 8, ...style }}>
          {props.canBeReset && (
            <IconButton size="small" tooltip={msg('Reset')} disabled={disabled} onClick={() => enter('')}>
              <CloseIcon fontSize="small" />
            </IconButton>
          )}
          {props.resourceKind === 'audio' && project.getResourcesManager().hasResource(value) && (
            <AudioResourcePlayButton soundSrc={ResourcesLoader.getResourceFullUrl(project, value)} />
          )}
          <RaisedButton
            primary
            label={value ? t('Replace') : t('Choose a file')}
            disabled={disabled}
            onClick={() => {
              setAreSourcesRequested(true);
              field.current?.focus();
            }}
          />
          {editorActions.length > 0 && <ExternalEditorsButton actions={editorActions} disabled={disabled} />}
          {externalEditorDialog}
        </div>
      )}
    />
  );
}

function ExternalEditorsButton({
  actions,
  disabled,
}: {
  actions: ResourceFieldAction[];
  disabled?: boolean;
}) {
  const { label, click } = actions[0]!;
  const button = { label, disabled, onClick: click };
  return actions.length === 1 ? (
    <FlatButton {...button} leftIcon={<BrushIcon fontSize="small" />} />
  ) : (
    <FlatButtonWithSplitMenu
      {...button}
      icon={<BrushIcon fontSize="small" />}
      buildMenuTemplate={() => actions}
    />
  );
}
