/*
 * Chooses what can be configured for the function of the scope and shows it, with a second tab for
 * the object groups if there are any. Ordinary functions get the fields for their properties and
 * parameters. Lifecycle functions get a notice in place of the properties, and without fixed
 * parameters the notice is all there is. The component is memoized, so it relies on its
 * subscription to project edits to show changes made inside the function.
 */
import {
  getFixedParametersCount,
  getFunction,
  isLifecycleFunction,
} from '@editor/extensions/edits/parameters';
import { ObjectGroupsListWithObjectGroupEditor } from '@editor/objects/groups/ObjectGroupsListWithObjectGroupEditor';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import { Column } from '@ui/layout/Column';
import { Tabs } from '@ui/layout/Tabs';
import { DismissableNoticeMessage } from '@ui/status/DismissableNoticeMessage';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { memo, type Ref, useState } from 'react';
import {
  EventsFunctionParametersEditor,
  type ParametersEditorHandle,
} from './internal/EventsFunctionParametersEditor';
import { EventsFunctionPropertiesEditor } from './internal/EventsFunctionPropertiesEditor';
import { Fields } from './internal/fields';

export type EventsFunctionConfigurationEditorHandle = ParametersEditorHandle;

interface EventsFunctionConfigurationEditorProps {
  /**
   * Only the parameters editor takes this ref. It is empty while the groups or the notice of a
   * function without parameters are shown.
   */
  ref?: Ref<EventsFunctionConfigurationEditorHandle>;
  /**
   * Its scope has to contain a function, since the component reads the function without checking
   * that there is one.
   */
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
}

type Tab = 'configuration' | 'groups';

/** The kind, texts, parameters and object groups of the scope's function. */
export const EventsFunctionConfigurationEditor = memo(function EventsFunctionConfigurationEditor({
  ref,
  projectScopedContainersAccessor: accessor,
}: EventsFunctionConfigurationEditorProps) {
  // An edit inside the function leaves the props as they are, and memo would then skip the render.
  // This asks for one after edits of extensions or object groups.
  useEditRevision(['extensions', 'objectGroups']);
  // Kept when another function is shown. If that one has no groups, "groups" stays stored but the
  // configuration is displayed, because the condition below also asks for hasGroups.
  const [tab, setTab] = useState<Tab>('configuration');
  const scope = accessor.getScope();
  const eventsFunction = getFunction(scope);
  // Deleted functions must not be read any further. The hooks stand above, as they have to run in
  // each render.
  if (!eventsFunction.isAlive) return null;
  // Three cases follow from this. A lifecycle function with 0 fixed parameters gets only the
  // notice. One with, say, 2 gets the parameters editor with a notice inside. Any other function
  // gets the parameters editor with the editable properties inside.
  const isLifecycle = isLifecycleFunction(scope);
  // Counted in each render, so the tabs appear with the first group and disappear with the last.
  const hasGroups = eventsFunction.getObjectGroups().count() > 0;

  return (
    <Column noMargin expand useFullHeight noOverflowParent>
      {hasGroups && (
        <Tabs<Tab>
          value={tab}
          onChange={setTab}
          options={[
            { value: 'configuration', label: t('Configuration') },
            { value: 'groups', label: t('Object groups') },
          ]}
        />
      )}
      {hasGroups && tab === 'groups' ? (
        <ObjectGroupsListWithObjectGroupEditor
          key={eventsFunction.ptr}
          place={{
            ...scope,
            globalObjectsContainer: null,
            objectsContainer: accessor.getInnermostObjectsContainer(),
          }}
          projectScopedContainersAccessor={accessor}
        />
      ) : isLifecycle && getFixedParametersCount(scope) === 0 ? (
        <ExtensionLifecycleNotice />
      ) : (
        // No key: filling the same fields with another function is much faster than mounting new ones.
        <EventsFunctionParametersEditor ref={ref} accessor={accessor}>
          {isLifecycle ? (
            <LifecycleMethodNotice scope={scope} />
          ) : (
            <EventsFunctionPropertiesEditor accessor={accessor} />
          )}
        </EventsFunctionParametersEditor>
      )}
    </Column>
  );
});

/**
 * Replaces the whole form, as such a function has neither properties nor parameters to edit here.
 * The first message can be dismissed, the second one stays.
 */
const ExtensionLifecycleNotice = () => (
  <Fields style={{ padding: 8 }}>
    <DismissableNoticeMessage
      kind="info"
      identifier="lifecycle-events-function-included-only-if-extension-used"
    >
      {t(
        "For the lifecycle functions to be executed, you need the extension to be used in the game, either by having at least one action, condition or expression used, or a behavior of the extension added to an object. Otherwise, the extension won't be included in the game.",
      )}
    </DismissableNoticeMessage>
    <CenteredEmptyMessage>
      {t(
        'This is a "lifecycle function". It will be called automatically by the game engine. It has no parameters.',
      )}
    </CenteredEmptyMessage>
  </Fields>
);

/**
 * Fills the place of the properties editor inside the parameters editor. The text only mentions
 * the behavior if the scope has one.
 */
const LifecycleMethodNotice = ({ scope }: { scope: EventsScope }) => (
  <CenteredEmptyMessage>
    {scope.eventsBasedBehavior
      ? t(
          'This is a "lifecycle method". It will be called automatically by the game engine for each instance living on the scene having the behavior.',
        )
      : t(
          'This is a "lifecycle method". It will be called automatically by the game engine for each instance living on the scene.',
        )}
  </CenteredEmptyMessage>
);
