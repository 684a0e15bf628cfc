import type { vnObject } from '@core/library';
import { isVariantEditable } from '@editor/project/objects/isVariantEditable';
import { parseObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import { t } from '@foundation/i18n';
import { truncateText } from '@foundation/text/truncateText';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { SceneEditor } from '../model/SceneEditor';
import type { ObjectEditorTab } from '../model/SceneEditorState';
import { areListsLocked, findObject, getObjectMetadata } from '../model/SceneTarget';
import { createNewObjectAndInstanceUnderCursor } from './addInstances';
import {
  copySelection,
  cutSelection,
  deleteSelection,
  duplicateSelection,
  hasInstancesInClipboard,
  onMoveInstancesZOrder,
  paste,
} from './editSelection';
import { openSceneProperties } from './sceneSettings';
import { editObjectByName } from './selection';
import {
  focusOnSelection,
  zoomIn,
  zoomOut,
  zoomToFitContent,
  zoomToFitSelection,
  zoomToInitialPosition,
} from './view';

const separator: MenuItemTemplate = { type: 'separator' };

export function buildContextMenu(editor: SceneEditor, { isOnBackground }: { isOnBackground: boolean }) {
  const selected = editor.instancesSelection.getSelectedInstances();
  const objectName = selected[0]?.objectName;
  if (isOnBackground || objectName === undefined)
    return [
      getPasteItem(editor),
      separator,
      {
        label: t('Insert new...'),
        enabled: !areListsLocked(editor.target),
        click: () => createNewObjectAndInstanceUnderCursor(editor),
      },
      separator,
      ...getContextMenuZoomItems(editor),
      separator,
      ...getContextMenuLayoutItems(editor),
    ];
  const isOneObject = selected.every((instance) => instance.objectName === objectName);
  return [
    ...getContextMenuInstancesWiseItems(editor),
    separator,
    ...(isOneObject ? [...getObjectItems(editor, objectName), separator] : []),
    ...getContextMenuLayoutItems(editor),
  ];
}

const getPasteItem = (editor: SceneEditor): MenuItemTemplate => ({
  label: t('Paste'),
  accelerator: 'CmdOrCtrl+V',
  enabled: hasInstancesInClipboard(),
  click: () => paste(editor),
});

const getContextMenuInstancesWiseItems = (editor: SceneEditor): MenuItemTemplate[] => [
  { label: t('Copy'), accelerator: 'CmdOrCtrl+C', click: () => copySelection(editor) },
  { label: t('Cut'), accelerator: 'CmdOrCtrl+X', click: () => cutSelection(editor) },
  getPasteItem(editor),
  { label: t('Duplicate'), accelerator: 'CmdOrCtrl+D', click: () => duplicateSelection(editor) },
  { label: t('Delete'), accelerator: 'Delete', click: () => deleteSelection(editor) },
  separator,
  { label: t('Bring to front'), click: () => onMoveInstancesZOrder(editor, 'front') },
  { label: t('Send to back'), click: () => onMoveInstancesZOrder(editor, 'back') },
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
  { label: t('Show/Hide instance properties'), click: () => editor.toggleEditorView('properties') },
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

export function getContextMenuZoomItems(editor: SceneEditor): MenuItemTemplate[] {
  const enabled = editor.instancesSelection.hasSelectedInstances();
  return [
    { label: t('Zoom in'), accelerator: 'CmdOrCtrl+numadd', click: () => zoomIn(editor) },
    { label: t('Zoom out'), accelerator: 'CmdOrCtrl+numsub', click: () => zoomOut(editor) },
    { label: t('Focus on selection'), accelerator: 'F', enabled, click: () => focusOnSelection(editor) },
    {
      label: t('Zoom to fit selection'),
      accelerator: 'Shift+num1',
      enabled,
      click: () => zoomToFitSelection(editor),
    },
    {
      label: t('Zoom to initial position'),
      accelerator: 'Shift+num2',
      click: () => zoomToInitialPosition(editor),
    },
    { label: t('Zoom to fit content'), accelerator: 'Shift+num3', click: () => zoomToFitContent(editor) },
  ];
}

function openEvents({ target, workbench: { navigation } }: SceneEditor): void {
  const { layout, eventsFunctionsExtension, eventsBasedObject } = target;
  if (layout) navigation.onOpenEvents(layout.getName());
  else if (eventsFunctionsExtension && eventsBasedObject)
    navigation.openObjectEvents(eventsFunctionsExtension.getName(), eventsBasedObject.getName());
}

const getContextMenuLayoutItems = (editor: SceneEditor): MenuItemTemplate[] => [
  { label: t('Open scene events'), click: () => openEvents(editor) },
  { label: t('Open scene properties'), click: () => openSceneProperties(editor) },
];
