/*
 * Draws the dumped data of variables, of an object's instance, of a scene, or of raw fields as
 * editable trees. The structured views pass an edit to a function that turns it into a method call
 * through onCall, while the raw view writes the field itself through onEdit. Views nest: an
 * instance's view contains the one for variables and has to complete the paths that come out of
 * it.
 */
import { msg, t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { AutocompleteField } from '@ui/fields/AutocompleteField';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { getAtPath, getEntriesAtPath, type Path } from './dump';
import {
  applyObjectEdit,
  applySceneEdit,
  runtimeObjectGeneralProperties,
  runtimeSceneProperties,
  toDisplayedTimers,
} from './fields';
import { JsonTree } from './JsonTree';
import { applyVariableEdit, toDisplayedVariables } from './variables';

/** Paths are relative to `data`. */
export interface InspectorProps {
  /**
   * Untyped, so the views read it through helpers such as getAtPath instead of accessing its
   * properties directly.
   */
  data: unknown;
  /** Calls a method in the game. */
  onCall(path: Path, args: unknown[]): void;
  /** Overwrites a field in the game. */
  onEdit(path: Path, value: unknown): void;
}

const Label = ({ children }: { children: string }) => (
  <Text size="sub-title" style={{ margin: '12px 0 4px' }}>
    {children}
  </Text>
);

/**
 * Expects the container itself, whose variables are read below _variables and items. It takes no
 * onEdit because its edits become calls to castTo or setValue on a variable.
 */
export const VariablesContainerInspector = ({ data, onCall }: Omit<InspectorProps, 'onEdit'>) => (
  <div style={{ marginTop: 8 }}>
    <JsonTree data={toDisplayedVariables(data)} onEdit={(edit) => applyVariableEdit(data, edit, onCall)} />
  </div>
);

/**
 * The tree gets no onEdit, so timers are only shown.
 */
const TimersInspector = ({ timers }: { timers: unknown }) => (
  <>
    <Label>{t('Timers:')}</Label>
    <JsonTree data={toDisplayedTimers(timers)} />
  </>
);

/**
 * Paths from the variables view are relative to the container, so _variables is put in front of
 * them. Setting Score calls _variables._variables.items.Score.setValue: the first _variables is
 * the object's field, the second the container's.
 */
export const RuntimeObjectInspector = ({ data, onCall }: InspectorProps) => (
  <>
    <Label>{t('General:')}</Label>
    <JsonTree
      data={runtimeObjectGeneralProperties(data)}
      onEdit={(edit) => applyObjectEdit(data, edit, onCall)}
    />
    <Label>{t('Instance variables:')}</Label>
    <VariablesContainerInspector
      data={getAtPath(data, ['_variables'])}
      onCall={(path, args) => onCall(['_variables', ...path], args)}
    />
    <TimersInspector timers={getAtPath(data, ['_timers'])} />
  </>
);

export function RuntimeSceneInspector({ data, onCall }: InspectorProps) {
  // The text typed so far, which may not be an object's name yet: the Create button stays disabled
  // until it equals one exactly.
  const [objectName, setObjectName] = useState('');
  // Read from the scene's _objects and not from its instances, so an object listed there can be
  // chosen even with no instance on the scene.
  const objectNames = getEntriesAtPath(data, ['_objects', 'items']).map(([name]) => name);
  return (
    <>
      <Label>{t('Layers:')}</Label>
      <JsonTree data={runtimeSceneProperties(data)} onEdit={(edit) => applySceneEdit(edit, onCall)} />
      <TimersInspector timers={getAtPath(data, ['_timeManager', '_timers'])} />
      <Label>{t('Create a new instance on the scene (will be at position 0;0):')}</Label>
      {objectNames.length > 0 && (
        <div style={{ display: 'flex', alignItems: 'center', gap: 8, maxWidth: 440 }}>
          <AutocompleteField
            fullWidth
            commitOnInputChange
            completesTypedText
            hintText={msg('Enter the name of the object')}
            value={objectName}
            onChange={setObjectName}
            dataSource={objectNames.map((name) => ({ text: name, value: name }))}
          />
          <RaisedButton
            primary
            label={t('Create')}
            disabled={!objectNames.includes(objectName)}
            onClick={() => onCall(['createObject'], [objectName])}
          />
        </div>
      )}
    </>
  );
}

export const RawDataInspector = ({ data, onEdit }: InspectorProps) => (
  <>
    <Text color="secondary">
      {t(
        'You are in raw mode. You can edit the fields, but be aware that this can lead to unexpected results or even crash the debugged game!',
      )}
    </Text>
    <JsonTree
      data={data}
      openDepth={0}
      onEdit={({ path, key, value }) => {
        // The path leads to the parent, so the key is appended to address the field.
        onEdit([...path, key], value);
        // Accepts the edit at once: the value is not checked, and onEdit returns nothing that
        // could refuse it.
        return true;
      }}
    />
  </>
);
