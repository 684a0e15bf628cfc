import type { Project, vnObject } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { insertNewExtension } from '@editor/project/items/extensions';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { t } from '@foundation/i18n';
import { openExtensionPart } from '../navigation/openProjectItems';
import type { Frame } from '../state/Frame';
import { closeEventsFunctionsExtensionTabs } from '../tabs/closeEditorTabs';
import { notifyInGameEditor } from './notifyInGameEditor';

/** Extensions that the project has already get new content: no editor may hold the former one. */
export const onWillInstallExtension = ({ store }: Frame, extensionNames: string[]): void =>
  store.updateAndRender(({ editorTabs }) => ({
    editorTabs: extensionNames.reduce(closeEventsFunctionsExtensionTabs, editorTabs),
  }));

export function onExtensionInstalled(frame: Frame, extensionNames: string[]): void {
  const { currentProject: project } = frame.store.getState();
  if (!project || extensionNames.length === 0) return;
  notifyInGameEditor(frame, { shouldReload: true, reasons: ['installed-extension'] });
  edit({ kind: 'extensions', place: { project }, extensionNames });
}

/** Adds a new behavior to the object: it is created in an extension of its own, which is then opened. */
export function createExtensionWithBehavior(frame: Frame, project: Project, object: vnObject): void {
  const extension = insertNewExtension(project, t('UntitledExtension'));
  const extensionName = extension.getName();
  const behaviorName = 'MyBehavior';
  extension.getEventsBasedBehaviors().insertNew(behaviorName, 0).setObjectType(object.getType());
  // A behavior must be declared before it can be added.
  frame.getServices().extensions.reloadProjectEventsFunctionsExtensionMetadata(project, extension);
  vn.WholeProjectRefactorer.addBehaviorAndRequiredBehaviors(
    project,
    object,
    `${extensionName}::${behaviorName}`,
    generateUniqueName(behaviorName, (name) => object.hasBehaviorNamed(name)),
  );
  onExtensionInstalled(frame, [extensionName]);
  openExtensionPart(frame, extensionName, { behaviorName });
}
