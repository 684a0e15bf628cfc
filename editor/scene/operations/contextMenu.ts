import type { vnObject } from '@core/library';
import type { ActionItemBuilder } from '@editor/commands/useActionItems';
import { isVariantEditable } from '@editor/project/objects/isVariantEditable';
import { parseObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import { t } from '@foundation/i18n';
import { truncateText } from '@foundation/text/truncateText';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { sceneActions, sceneCommands } from '../commands';
import type { SceneEditor } from '../model/SceneEditor';
import type { ObjectEditorTab } from '../model/SceneEditorState';
import { areListsLocked, findObject, getObjectMetadata } from '../model/SceneTarget';
import { createNewObjectAndInstanceUnderCursor } from './addInstances';
import { moveInstancesInZOrder, paste } from './editSelection';
import { editObjectByName } from './selection';

const separator: MenuItemTemplate = { type: 'separator' };

type ItemBuilder = ActionItemBuilder<SceneEditor>;

export function buildContextMenu(
  editor: SceneEditor,
  itemOf: ItemBuilder,
  { isOnBackground }: { isOnBackground: boolean },
): MenuItemTemplate[] {
  const selected = editor.instancesSelection.getSelectedInstances();
  const objectName = selected[0]?.objectName;
  if (isOnBackground || objectName === undefined)
    return [
      getPasteItem(editor, itemOf),
      separator,
      {
        label: t('Insert new...'),
        enabled: !areListsLocked(editor.target),
        click: () => createNewObjectAndInstanceUnderCursor(editor),
      },
      separator,
      ...getContextMenuZoomItems(itemOf),
      separator,
      ...getContextMenuLayoutItems(editor, itemOf),
    ];
  const isOneObject = selected.every((instance) => instance.objectName === objectName);
  return [
    ...getContextMenuInstancesWiseItems(editor, itemOf),
    separator,
    ...(isOneObject ? [...getObjectItems(editor, objectName), separator] : []),
    ...getContextMenuLayoutItems(editor, itemOf),
  ];
}

/** Where the menu was opened. By its key, the copies go where the pointer is. */
const getPasteItem = (editor: SceneEditor, itemOf: ItemBuilder): MenuItemTemplate => ({
  ...itemOf(sceneActions.paste),
  click: () => paste(editor),
});

const getContextMenuInstancesWiseItems = (editor: SceneEditor, itemOf: ItemBuilder): MenuItemTemplate[] => [
  itemOf(sceneActions.copy),
  itemOf(sceneActions.cut),
  getPasteItem(editor, itemOf),
  itemOf(sceneActions.duplicate),
  itemOf(sceneCommands.DELETE_INSTANCES),
  separator,
  { label: t('Bring to front'), click: () => moveInstancesInZOrder(editor, 'front') },
  { label: t('Send to back'), click: () => moveInstancesInZOrder(editor, 'back') },
  separator,
  {
    label: t('Extract'),
    submenu: [
      {
        label: t('Extract as a custom object'),
        enabled: !areListsLocked(editor.target),
        click: () => editor.openDialog('extractAsCustomObject', {}),
      },
      {
        label: t('Extract as an external layout'),
        visible: !!editor.target.layout,
        click: () => editor.openDialog('extractAsExternalLayout', {}),
      },
    ],
  },
  separator,
  itemOf(sceneCommands.OPEN_PROPERTIES_PANEL),
];

function getObjectItems(editor: SceneEditor, objectName: string): MenuItemTemplate[] {
  const open = (initialTab: ObjectEditorTab) =>
    editObjectByName(editor, { objectName, initialTab, shouldSelectTheObject: true });
  return [
    { label: t('Edit object {0}', { 0: truncateText(objectName, 14) }), click: () => open('properties') },
    ...getEditObjectPartsItems(editor, findObject(editor.target, objectName), open),
  ];
}

/** The entries for an object's variables, behaviors, effects and children. */
export function getEditObjectPartsItems(
  editor: SceneEditor,
  object: vnObject | null,
  open: (tab: ObjectEditorTab) => void,
): MenuItemTemplate[] {
  const { target } = editor;
  const items: MenuItemTemplate[] = [
    { label: t('Edit object variables'), click: () => open('variables') },
    { label: t('Edit behaviors'), click: () => open('behaviors') },
  ];
  if (!object) return items;
  const hasEffects = getObjectMetadata(target, object).hasDefaultBehavior('EffectCapability::EffectBehavior');
  items.push({ label: t('Edit effects'), enabled: hasEffects, click: () => open('effects') });
  return target.project.hasEventsBasedObject(object.getType())
    ? [...items, getChildrenItem(editor, object)]
    : items;
}

function getChildrenItem({ target, workbench }: SceneEditor, object: vnObject): MenuItemTemplate {
  const { extensionName, objectName } = parseObjectTypeWithVariant(object.getType());
  const configuration = vn.asCustomObjectConfiguration(object.getConfiguration());
  return {
    label: t('Edit children'),
    enabled: isVariantEditable(
      configuration,
      target.project.getEventsBasedObject(object.getType()),
      target.project.getEventsFunctionsExtension(extensionName),
    ),
    click: () =>
      workbench.navigation.onOpenEventBasedObjectVariantEditor(
        extensionName,
        objectName,
        configuration.getVariantName(),
      ),
  };
}

export const getContextMenuZoomItems = (itemOf: ItemBuilder): MenuItemTemplate[] =>
  [
    sceneActions.zoomIn,
    sceneActions.zoomOut,
    sceneActions.focusOnSelection,
    sceneActions.zoomToFitSelection,
    sceneActions.zoomToInitialPosition,
    sceneActions.zoomToFitContent,
  ].map(itemOf);

function openEvents({ target, workbench: { navigation } }: SceneEditor): void {
  const { layout, eventsFunctionsExtension, eventsBasedObject } = target;
  if (layout) navigation.onOpenEvents(layout.getName());
  else if (eventsFunctionsExtension && eventsBasedObject)
    navigation.openObjectEvents(eventsFunctionsExtension.getName(), eventsBasedObject.getName());
}

const getContextMenuLayoutItems = (editor: SceneEditor, itemOf: ItemBuilder): MenuItemTemplate[] => [
  { label: t('Open scene events'), click: () => openEvents(editor) },
  itemOf(sceneCommands.OPEN_SCENE_PROPERTIES),
];
