/*
 * Edits an object group in the side panel: its members, their behaviors and the variables they
 * have in common. Names in the group are resolved to objects on each render, and a placeholder
 * replaces the sections when none can be found. The variables section works on a copy built from
 * the members, and its changes are carried back to them by a refactoring. A revision counter
 * rebuilds that copy after outside changes, while a flag holds it still during the panel's own
 * refactoring. Adding a member also completes the new object from what the group shares.
 */
import type { ObjectGroup, SerializerElement, VariablesContainer } from '@core/library';
import { editGroups } from '@editor/objects/groups/groupEdits';
import { describeCommonType } from '@editor/objects/groups/ObjectGroupEditor';
import { useObjectThumbnails } from '@editor/pickers/useObjectThumbnails';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { listBehaviorNamesCommonToObjects } from '@editor/project/objects/behaviors';
import { enumerateObjectsAndGroups } from '@editor/project/objects/enumerateObjects';
import { editObjectBehaviors } from '@editor/project/objects/objectEdits';
import { CompactPropertiesEditorRowField } from '@editor/properties/compact/CompactPropertiesEditorRowField';
import { makeGroupVariablesPanel } from '@editor/variables/dialogs/ObjectGroupVariablesDialog';
import { msg, t } from '@foundation/i18n';
import { CompactSelectField } from '@ui/compactFields/CompactSelectField';
import { CompactTextField } from '@ui/compactFields/CompactTextField';
import { SelectOption } from '@ui/fields/SelectOption';
import { DeleteIcon } from '@ui/icons/icons';
import { LargeSpacer } from '@ui/layout/Spacer';
import { ListIcon } from '@ui/lists/ListIcon';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useMemo, useRef } from 'react';
import { areListsLocked, findObject, getObjectMetadata, type SceneTarget } from '../../../model/SceneTarget';
import { useSceneEditor } from '../../../model/useSceneEditor';
import { ObjectGroupIcon } from '../icons';
import { BehaviorsSection } from '../sections/BehaviorsSection';
import { FoldableSection, lineStyle, TitleBarButton, titleStyle } from '../sections/FoldableSection';
import { PanelHeader, PanelScrollView, TextWithHelpLink } from '../sections/PanelParts';
import { usePanelState } from '../sections/usePanelState';
import { VariablesSection } from '../sections/VariablesSection';

/**
 * A name without an object in the scene is dropped, so the result can be shorter than the group's
 * list of names.
 */
const getMembers = (target: SceneTarget, group: ObjectGroup) =>
  group.objectNames.flatMap((name) => findObject(target, name) ?? []);

/** The newcomer gets the variables and behaviors that the others have in common. */
function addMember(target: SceneTarget, group: ObjectGroup, variables: VariablesContainer, name: string) {
  const { project, objectsContainer, globalObjectsContainer } = target;
  const object = findObject(target, name);
  // An unknown name leaves the group untouched.
  if (!object) return;
  // Must be computed before the object joins the group. If the members share two behaviors and the
  // newcomer has none, the common list holds both now, but would be empty once the newcomer
  // counted as a member, and nothing would be filled in.
  const behaviorNames = listBehaviorNamesCommonToObjects(getMembers(target, group));
  editGroups(target, () => group.addObject(name));
  // A second edit, aimed at the object, because the group edit above covers only the membership.
  editObjectBehaviors({ kind: 'objects', place: target, object }, () => {
    // These are the common variables held by the panel's copy, passed in by the caller.
    vn.ObjectRefactorer.fillMissingGroupVariablesToObject(object, variables);
    for (const behaviorName of behaviorNames)
      vn.ObjectRefactorer.fillMissingGroupBehaviorToObject(
        project.getCurrentPlatform(),
        globalObjectsContainer ?? objectsContainer,
        objectsContainer,
        object,
        group,
        behaviorName,
      );
  });
}

export function CompactObjectGroupPropertiesEditor({ group }: { group: ObjectGroup }) {
  const editor = useSceneEditor();
  const { target, projectScopedContainersAccessor: accessor } = editor;
  const { isMobile } = useWindowSize();
  // The panel state is kept per group name.
  const state = usePanelState('objectGroup', group.getName());
  const members = getMembers(target, group);

  // The list edits a copy of the common variables. Only changes from elsewhere replace it: the list would lose its focus.
  const isEditingVariables = useRef(false);
  // The predicate picks the edits that make the copy outdated: refactorings, edits of objects or
  // groups, and variables edits made by a tool. A variables edit of another origin is ignored
  // unless it refactors. The panel's own refactoring would match as well, which is why the flag is
  // tested first.
  const revision = useEditRevision(
    ({ target: { kind }, origin, refactors }) =>
      !isEditingVariables.current &&
      (!!refactors ||
        kind === 'objects' ||
        kind === 'objectGroups' ||
        (kind === 'variables' && origin === 'tool')),
  );
  // The revision is not read inside, but it must stay a dependency: a new number is what discards
  // the old copy and builds one from the current members.
  const variablesTab = useMemo(
    () => makeGroupVariablesPanel(accessor, group, target.eventsBasedObjectVariant),
    [accessor, group, target, revision],
  );
  // Names no single object, since a change of a common variable can reach every member.
  const editTarget = { kind: 'objects', place: target } as const;
  function refactor(snapshot: SerializerElement): void {
    // The flag has to be up before the edit starts, as the predicate above is meant to see it
    // while the edit is being announced.
    isEditingVariables.current = true;
    // Queued ahead of the edit, so the flag is lowered even if the edit throws. It stays up for
    // the rest of the synchronous run; a notice that the edit put off to a later microtask would
    // find it down and rebuild the list, which would lose its focus.
    queueMicrotask(() => {
      isEditingVariables.current = false;
    });
    edit(editTarget, () => variablesTab.refactor?.(snapshot), { refactors: true });
  }

  // Returns a click handler instead of opening at once, so open('objects') can be passed as a
  // prop. Without an argument no initial tab is requested.
  const open = (initialTab?: 'objects' | 'variables') => () =>
    editor.openDialog('groupEditor', { group, initialTab });
  return (
    <PanelScrollView id="object-group-properties-editor" state={state}>
      <PanelHeader
        icon={ObjectGroupIcon}
        title={t('Object group')}
        helpPagePath="/objects/object-groups"
        name={group.getName()}
      />
      {members.length === 0 ? (
        <>
          <LargeSpacer />
          <EmptyStatePlaceholder
            title={t('Add objects to this group')}
            description={t('You can organize objects into groups.')}
            helpPagePath="/objects/object-groups/"
            actionButtonId="add-objects-to-group-button"
            actionLabel={isMobile ? t('Add') : t('Add objects')}
            onAction={open()}
          />
        </>
      ) : (
        <>
          <FoldableSection
            title={t('Objects')}
            {...state.getFolding('objects')}
            onOpenFullEditor={open('objects')}
          >
            <CompactGroupObjectsList
              group={group}
              onAdd={(name) => addMember(target, group, variablesTab.variablesContainer, name)}
            />
          </FoldableSection>
          <BehaviorsSection objects={members} {...state.getFolding('behaviors')} />
          <VariablesSection
            title={t('Object Variables')}
            {...state.getFolding('variables')}
            variablesContainer={variablesTab.variablesContainer}
            editTarget={editTarget}
            isListLocked={areListsLocked(target)}
            refactor={refactor}
            onComputeAllVariableNames={variablesTab.onComputeAllVariableNames}
            onOpenFullEditor={open('variables')}
            emptyText={
              <TextWithHelpLink
                id="There are no common <0>variables</0> on this group objects."
                helpPagePath="/all-features/variables/object-variables"
              />
            }
          />
        </>
      )}
    </PanelScrollView>
  );
}

/**
 * Shows the inferred type, a selector to add objects and a row per member. A lock hides the
 * selector and the remove buttons but leaves the rest visible.
 */
function CompactGroupObjectsList({ group, onAdd }: { group: ObjectGroup; onAdd(name: string): void }) {
  const { target, projectScopedContainersAccessor: accessor } = useSceneEditor();
  const getThumbnail = useObjectThumbnails(target.project);
  const isLocked = areListsLocked(target);
  const [first, ...others] = getMembers(target, group);
  // With a single member there are no others to compare, so the test holds and that member's type
  // is used. With mixed types typeName stays undefined and the field falls back to the general
  // word for an object.
  const isOneType = others.every((other) => other.getType() === first?.getType());
  const typeName = first && isOneType ? getObjectMetadata(target, first).getFullName() : undefined;
  // Serves both to leave members out of the offered names and to list the rows. As a set it also
  // gives a repeated name one row, which keeps the row keys unique.
  const memberNames = new Set(group.objectNames);
  // Only objects are offered, not groups. The selector's value is fixed, so it returns to its
  // prompt after each choice.
  const offeredNames = enumerateObjectsAndGroups(accessor.get().getObjectsContainersList())
    .allObjectsList.map(({ object }) => object.getName())
    .filter((name) => !memberNames.has(name));
  return (
    <>
      {first?.getType() && (
        <CompactPropertiesEditorRowField
          label={t('Inferred type')}
          markdownDescription={describeCommonType(typeName)}
          field={<CompactTextField disabled value={typeName ?? t('Object')} onChange={() => {}} />}
        />
      )}
      {!isLocked && (
        <CompactSelectField
          id="add-object-to-group"
          aria-label={t('Choose an object to add to the group')}
          value=""
          onChange={onAdd}
        >
          <SelectOption value="" label={msg('Choose an object to add to the group')} />
          {offeredNames.map((name) => (
            <SelectOption key={name} value={name} label={name} shouldNotTranslate />
          ))}
        </CompactSelectField>
      )}
      <div role="list">
        {[...memberNames].map((name) => {
          // A name whose object cannot be found still gets a row, without a thumbnail, so that it
          // can be removed from the group.
          const object = findObject(target, name);
          return (
            <div key={name} role="listitem" style={{ ...lineStyle, minHeight: 26 }}>
              {object && <ListIcon iconSize={20} src={getThumbnail(object.getConfiguration())} />}
              <Text noMargin allowBrowserAutoTranslate={false} style={titleStyle}>
                {name}
              </Text>
              {!isLocked && (
                <TitleBarButton
                  icon={DeleteIcon}
                  label={msg('Remove')}
                  onClick={() => editGroups(target, () => group.removeObject(name))}
                />
              )}
            </div>
          );
        })}
      </div>
    </>
  );
}
