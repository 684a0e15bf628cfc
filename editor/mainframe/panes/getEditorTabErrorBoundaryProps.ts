import { t } from '@foundation/i18n';

/** By the beginning of a tab's key. The first that fits counts: "layout events" is no "layout". */
const areas = [
  ['debugger', 'Debugger', 'debugger'],
  ['start page', 'Home page', 'start-page'],
  ['resources', 'Resources', 'resources'],
  ['events functions extension', 'Events functions extension', 'extension-editor'],
  ['layout events', 'Events', 'scene-events'],
  ['layout', 'Scene', 'scene-editor'],
  ['external layout', 'External layout', 'external-layout-editor'],
  ['external events', 'External events', 'external-events-editor'],
  ['', 'Editor', 'editor'],
] as const;

/** The settings of the error boundary around an editor tab. */
export function getEditorTabErrorBoundaryProps(tabKey: string) {
  const [, title, scope] = areas.find(([prefix]) => tabKey.startsWith(prefix))!;
  return { componentTitle: t(title), scope };
}
