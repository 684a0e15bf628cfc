/** The configuration forms of custom behaviors and custom objects. */
import type { EventsBasedBehavior, EventsBasedObject } from '@core/library';
import type { PropertyList } from '@editor/extensions/edits/properties';
import { ObjectSelector } from '@editor/pickers/ObjectSelector';
import { edit } from '@editor/project/edits/edit';
import { isExtensionFromStore } from '@editor/project/extensions';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CompactTextAreaField } from '@ui/compactFields/CompactTextAreaField';
import { CompactToggleField } from '@ui/compactFields/CompactToggleField';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { DismissableNoticeMessage } from '@ui/status/DismissableNoticeMessage';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useMemo, useState } from 'react';
import { ExtensionIconField } from '../../options/ExtensionIconField';
import { FieldsLine, TextRow } from './fields';
import { ObjectTypeSelector } from './selectors';
import type { Change } from './useDeclarationEdits';

/**
 * Help page of the behavior form, relative to the root of the help pages.
 */
export const behaviorHelpPagePath = '/behaviors/events-based-behaviors';
/**
 * Used by both the object form and the dialog that generates forwarding functions.
 */
export const objectHelpPagePath = '/objects/custom-objects-prefab-template';

/**
 * What both forms need: the property list, which also gives access to the entity, its extension
 * and the scope, and the callback in which setters must run.
 */
interface FormProps {
  list: PropertyList;
  change: Change;
}

/**
 * The fields that behaviors and objects have in common. It reads the entity from the list instead
 * of taking a behavior or an object, and tells the two apart by the scope, just to word the
 * description placeholder.
 */
function CommonFields({ list: { entity, extension, scope }, change }: FormProps) {
  // An icon can be chosen for the entity only once the extension has one. Until then the field is
  // disabled and its placeholder tells the user what to do first.
  const hasExtensionIcon = extension.getIconUrl() !== '';
  // The internal name is displayed for reference only: the field is permanently disabled and its
  // handler does nothing, so a rename has to happen elsewhere.
  return (
    <>
      <TextRow label={t('Internal Name')} disabled value={entity.getName()} onChange={() => {}} />
      <TextRow
        label={t('Name displayed in editor')}
        value={entity.getFullName()}
        onChange={(text) => change(() => entity.setFullName(text))}
      />
      <CompactTextAreaField
        label={t('Description')}
        labelColor="secondary"
        placeholder={
          scope.eventsBasedBehavior
            ? msg('Explain what the behavior is doing to the object. Start with a verb when possible.')
            : msg(
                'The description of the object should explain what the object is doing, and, briefly, how to use it.',
              )
        }
        value={entity.getDescription()}
        onChange={(text) => change(() => entity.setDescription(text))}
      />
      <ExtensionIconField
        disabled={!hasExtensionIcon}
        placeholder={hasExtensionIcon ? undefined : t('Set an icon to the extension first')}
        getPreviewIconUrl={() => entity.getPreviewIconUrl()}
        setPreviewIconUrl={(url) => change(() => entity.setPreviewIconUrl(url))}
        setIconUrl={(url) => change(() => entity.setIconUrl(url))}
      />
    </>
  );
}

/**
 * The form of a custom behavior. Beyond the common fields, it governs which object type may carry
 * the behavior, whether the behavior is private and whether it is synchronized by default. A hint
 * to add functions stays until the behavior has its first one.
 */
export function EventsBasedBehaviorEditor({
  behavior,
  ...form
}: FormProps & { behavior: EventsBasedBehavior }) {
  const { scope, extension } = form.list;
  const { project } = scope;
  const { change } = form;
  // Lists the object types that already use the behavior, which limits the restriction that can be
  // chosen below. The search is memoized because typing in any field renders the form again; it
  // runs anew only when the project, extension or behavior is another instance.
  const usingTypes = useMemo(
    () =>
      vn.WholeProjectRefactorer.getAllObjectTypesUsingEventsBasedBehavior(project, extension, behavior)
        .toNewVectorString()
        .toJSArray(),
    [project, extension, behavior],
  );
  const setObjectType = (type: string) =>
    change(() => {
      // The type is stored first because the next call receives only the extension and the
      // behavior, and can learn the new type from nowhere else.
      behavior.setObjectType(type);
      // Brings the parameters of the behavior's functions in line with the new object type.
      // Keeping it in the same change as the type means that neither is recorded without the
      // other.
      vn.WholeProjectRefactorer.ensureBehaviorEventsFunctionsProperParameters(extension, behavior);
    });

  // The types on offer follow from the current uses. With none, no limit is passed; with one, say
  // "Sprite", the choice is between no restriction and "Sprite"; with two or more only the
  // unrestricted entry remains, and a notice lists the types that prevent a narrower choice.
  return (
    <>
      <DismissableNoticeMessage kind="info" identifier="events-based-behavior-explanation">
        {t(
          "This is the configuration of your behavior. Make sure to choose a proper internal name as it's hard to change it later. Enter a description explaining what the behavior is doing to the object.",
        )}
      </DismissableNoticeMessage>
      <CommonFields {...form} />
      <ObjectTypeSelector
        scope={scope}
        label={t('Object on which this behavior can be used')}
        allowedObjectTypes={
          usingTypes.length === 0 ? undefined : usingTypes.length === 1 ? ['', ...usingTypes] : ['']
        }
        value={behavior.getObjectType()}
        onChange={setObjectType}
      />
      {usingTypes.length > 1 && (
        <NoticeMessage kind="info">
          {t(
            "This behavior is being used by multiple types of objects. Thus, you can't restrict its usage to any particular object type. All the object types using this behavior are listed here: {0}",
            { 0: usingTypes.join(', ') },
          )}
        </NoticeMessage>
      )}
      <CompactToggleField
        label={t('Private')}
        markdownDescription={
          behavior.isPrivate()
            ? t("This behavior won't be visible in the scene and events editors.")
            : t('This behavior will be visible in the scene and events editors.')
        }
        checked={behavior.isPrivate()}
        onCheck={(checked) => change(() => behavior.setPrivate(checked))}
      />
      <CompactToggleField
        label={t('Synchronized over the network by default')}
        markdownDescription={t(
          'For multiplayer objects. Uncheck for behaviors reacting to the inputs of the player (keyboard, mouse or touch "mappers"): their state won\'t be sent to other players, so they can stay deactivated on the objects owned by other players.',
        )}
        checked={behavior.isSynchronizedOverNetworkByDefault()}
        onCheck={(checked) => change(() => behavior.setSynchronizedOverNetworkByDefault(checked))}
      />
      {behavior.getEventsFunctions().getEventsFunctionsCount() === 0 && (
        <DismissableNoticeMessage kind="info" identifier="empty-events-based-behavior-explanation">
          {t(
            "Once you're done, start adding some functions to the behavior. Then, test the behavior by adding it to an object in a scene.",
          )}
        </DismissableNoticeMessage>
      )}
      <FieldsLine>
        <HelpButton helpPagePath={behaviorHelpPagePath} />
      </FieldsLine>
    </>
  );
}

/**
 * The form of a custom object. On top of the common fields it has the default name, a row of
 * rendering and behavior flags, the way into the visual editor, and the generation of functions
 * that forward those of a child object. Opening the visual editor is left to the caller.
 */
export function EventsBasedObjectEditor({
  object,
  onOpenCustomObjectEditor,
  ...form
}: FormProps & { object: EventsBasedObject; onOpenCustomObjectEditor(): void }) {
  const { scope, extension, accessor } = form.list;
  const { change } = form;
  // The dialog is mounted only while this is true, so each opening starts with no child object
  // selected.
  const [isForwardDialogOpen, setIsForwardDialogOpen] = useState(false);
  const generator = vn.ChildObjectForwardFunctionGenerator;
  // In development builds the form additionally shows the asset store tag and the switch for the
  // legacy renderer.
  const isDev = EditorWindow.isDev();

  // A plain helper that returns an element, not a component: defined as a component inside the
  // form, it would be a new type on each render and its field would be mounted again. The result
  // of the setter is ignored, hence the unknown return type.
  const toggle = (
    label: string,
    checked: boolean,
    set: (checked: boolean) => unknown,
    description?: string,
  ) => (
    <CompactToggleField
      label={label}
      markdownDescription={description}
      checked={checked}
      onCheck={(isChecked) => {
        // The flag is set through the usual change before the edit of kind "objects" is reported,
        // so that whoever reacts to that edit finds the new value. Each flag of the form passes
        // through here, including the private one.
        change(() => set(isChecked));
        // Scenes that show the object draw it again.
        edit({ kind: 'objects', place: scope });
      }}
    />
  );

  // Closes the dialog in any case, then generates the functions only if the name matches a child
  // of this object. Confirming without a selection, or with a name that has no such child,
  // therefore just closes the dialog.
  function generateFunctions(childName: string): void {
    setIsForwardDialogOpen(false);
    // The name arrives as plain text from the selector, so it is checked against the children
    // before the generator relies on it.
    if (object.getObjects().hasObjectNamed(childName))
      change(() =>
        generator.generateChildObjectForwardFunctions(scope.project, extension, object, childName),
      );
  }

  // The default name falls back to the object's own name when none is stored. A typed name is
  // turned into a safe one first, while an emptied field is stored as empty, which brings the
  // fallback back. For an extension from the store, the button to the visual editor sits in a
  // notice that the default variant is lost on update. The offer to generate functions appears
  // only when some child is itself a custom object.
  return (
    <>
      <DismissableNoticeMessage kind="info" identifier="events-based-object-explanation">
        {t(
          "This is the configuration of your object. Make sure to choose a proper internal name as it's hard to change it later.",
        )}
      </DismissableNoticeMessage>
      <CommonFields {...form} />
      <TextRow
        label={t('Default name for created objects')}
        value={object.getDefaultName() || object.getName()}
        onChange={(text) => change(() => object.setDefaultName(text && vn.Project.getSafeName(text)))}
      />
      {isDev && (
        <TextRow
          label={t('Asset store tag')}
          value={object.getAssetStoreTag()}
          onChange={(text) => change(() => object.setAssetStoreTag(text))}
        />
      )}
      {toggle(t('Use 3D rendering'), object.isRenderedIn3D(), (on) => object.markAsRenderedIn3D(on))}
      {toggle(t('Expand inner area with parent'), object.isInnerAreaFollowingParentSize(), (on) =>
        object.markAsInnerAreaFollowingParentSize(on),
      )}
      {toggle(t('Contains text'), object.isTextContainer(), (on) => object.markAsTextContainer(on))}
      {toggle(t('Has animations (JavaScript only)'), object.isAnimatable(), (on) =>
        object.markAsAnimatable(on),
      )}
      {isDev &&
        toggle(t('Use legacy renderer'), object.isUsingLegacyInstancesRenderer(), (on) =>
          object.makAsUsingLegacyInstancesRenderer(on),
        )}
      {toggle(
        t('Private'),
        object.isPrivate(),
        (on) => object.setPrivate(on),
        object.isPrivate()
          ? t("This object won't be visible in the scene and events editors.")
          : t('This object will be visible in the scene and events editors.'),
      )}
      {isExtensionFromStore(extension) ? (
        <NoticeMessage
          kind="error"
          renderRightButton={() => (
            <RaisedButton primary label={t('Edit the default variant')} onClick={onOpenCustomObjectEditor} />
          )}
        >
          {t('The default variant is erased when the extension is updated.')}
        </NoticeMessage>
      ) : (
        <FieldsLine style={{ justifyContent: 'center' }}>
          <RaisedButton
            primary
            label={t('Open visual editor for the object')}
            onClick={onOpenCustomObjectEditor}
          />
        </FieldsLine>
      )}
      {generator.hasAnyChildCustomObject(scope.project, object) && (
        <NoticeMessage
          kind="info"
          renderRightButton={() => (
            <FlatButton label={t('Generate functions')} onClick={() => setIsForwardDialogOpen(true)} />
          )}
        >
          {t("Some functions can be generated to forward child-object's functions.")}
        </NoticeMessage>
      )}
      <FieldsLine>
        <HelpButton helpPagePath={objectHelpPagePath} />
      </FieldsLine>
      {isForwardDialogOpen && (
        <ForwardChildObjectFunctionsDialog
          accessor={accessor}
          onChoose={generateFunctions}
          onCancel={() => setIsForwardDialogOpen(false)}
        />
      )}
    </>
  );
}

interface ForwardChildObjectFunctionsDialogProps {
  accessor: ProjectScopedContainersAccessor;
  /**
   * Receives the selected name as it stands, possibly empty; checking it is up to the caller.
   */
  onChoose(childName: string): void;
  onCancel(): void;
}

/**
 * Lets the user pick the child object whose functions the parent will forward. It changes nothing
 * in the project itself: it only hands over a name, and the caller closes it by no longer
 * rendering it.
 */
function ForwardChildObjectFunctionsDialog({
  accessor,
  onChoose,
  onCancel,
}: ForwardChildObjectFunctionsDialogProps) {
  // Kept here until the user confirms, so cancelling leaves no trace in the form behind.
  const [childName, setChildName] = useState('');
  // Applying the dialog and pressing the primary button take the same path through onChoose. The
  // selector is narrowed to custom objects, without groups, and leaves out the name "Object", so
  // the parent is not offered as its own child.
  return (
    <Dialog
      open
      title={t('Choose an object')}
      maxWidth="sm"
      onRequestClose={onCancel}
      onApply={() => onChoose(childName)}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onCancel} />,
        <DialogPrimaryButton
          key="generate"
          primary
          keyboardFocused
          label={t('Generate')}
          onClick={() => onChoose(childName)}
        />,
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath={objectHelpPagePath} />]}
    >
      <Text>{t('Functions from this child-object will be forwarded by the parent.')}</Text>
      <ObjectSelector
        projectScopedContainersAccessor={accessor}
        floatingLabelText={t('Choose an object')}
        fullWidth
        noGroups
        requireCustomObject
        excludedObjectOrGroupNames={['Object']}
        value={childName}
        onChange={setChildName}
      />
    </Dialog>
  );
}
