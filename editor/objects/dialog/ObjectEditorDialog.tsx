/*
 * Shows the editor of one object as a dialog with tabs, wrapped in an error boundary. A draft made
 * once per mounted object is handed to whichever tab is open, so the tabs work on the same pending
 * changes and switching between them loses none. Apply and Cancel both go through that draft,
 * which also closes the dialog. Resource changes reported from inside a tab are passed to the
 * draft, which includes them in the edit made by Apply.
 */
import { ResourceUsageListener } from '@editor/resources/ResourceManagementContext';
import { HotReloadPreviewButton } from '@editor/workbench/HotReloadPreviewButton';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { type TabOption, Tabs } from '@ui/layout/Tabs';
import { useState } from 'react';
import { ObjectsEditorService } from '../editors/ObjectsEditorService';
import {
  BehaviorsTab,
  EffectsTab,
  type ObjectTabOptions,
  PropertiesTab,
  VariablesTab,
} from './internal/objectTabs';
import { useObjectDraft } from './internal/useObjectDraft';

/**
 * The keys double as the type of the tab values, so a new tab needs an entry here and one in the
 * `tabs` list below.
 */
const tabComponents = {
  properties: PropertiesTab,
  behaviors: BehaviorsTab,
  variables: VariablesTab,
  effects: EffectsTab,
};

export type ObjectEditorTab = keyof typeof tabComponents;

interface ObjectEditorDialogProps extends ObjectTabOptions {
  initialTab?: ObjectEditorTab;
}

/** Edits the properties, behaviors, variables and effects of one object. Apply is one edit of the project. */
export const ObjectEditorDialog = (props: ObjectEditorDialogProps) => (
  <ErrorBoundary componentTitle={t('Object editor')} scope="object-details" onClose={props.onClose} showOnTop>
    <ObjectEditor key={props.object.ptr} {...props} />
  </ErrorBoundary>
);

/**
 * Mounted with the object's pointer as key, so another object gets a fresh draft, configuration
 * and tab instead of inheriting those of the previous one.
 */
function ObjectEditor({ initialTab = 'properties', ...options }: ObjectEditorDialogProps) {
  const { project } = options.place;
  const type = options.object.getType();
  const draft = useObjectDraft(options);
  const configuration = useLazyValue(() => ObjectsEditorService.getEditorConfiguration(project, type));
  // Whether effects are offered depends on the metadata of the object's type, not on the effects
  // that this object has.
  const hasEffects = vn.MetadataProvider.getObjectMetadata(
    project.getCurrentPlatform(),
    type,
  ).hasDefaultBehavior('EffectCapability::EffectBehavior');
  // A caller may ask for the effects tab of a type without effects. That tab is missing from the
  // list, so properties is opened instead. `initialTab` counts only at mounting.
  const [tab, setTab] = useState(initialTab === 'effects' && !hasEffects ? 'properties' : initialTab);

  const tabs: TabOption<ObjectEditorTab>[] = [
    { value: 'properties', label: t('Properties') },
    { value: 'behaviors', label: t('Behaviors'), id: 'behaviors-tab' },
    { value: 'variables', label: t('Variables') },
  ];
  if (hasEffects) tabs.push({ value: 'effects', label: t('Effects') });
  // The capital letter matters: JSX would take a lowercase `tab` for an HTML element.
  const Tab = tabComponents[tab];
  const { helpPagePath } = configuration;

  return (
    <Dialog
      open
      id="object-editor-dialog"
      title={t('Edit {objectName}', { objectName: draft.name })}
      fullHeight
      flexColumnBody
      bodyKey={tab}
      onRequestClose={draft.onCancelChanges}
      onApply={draft.apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={draft.onCancelChanges} />,
        <DialogPrimaryButton
          key="apply"
          id="apply-button"
          primary
          label={t('Apply')}
          onClick={draft.apply}
        />,
      ]}
      secondaryActions={[
        helpPagePath && <HelpButton key="help" helpPagePath={helpPagePath} />,
        <HotReloadPreviewButton key="preview" />,
      ]}
      fixedContent={<Tabs value={tab} options={tabs} onChange={setTab} />}
    >
      <ResourceUsageListener onChange={draft.onResourceUsageChanged}>
        <Tab {...options} draft={draft} configuration={configuration} />
      </ResourceUsageListener>
    </Dialog>
  );
}
