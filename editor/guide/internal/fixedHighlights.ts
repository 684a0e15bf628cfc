/*
 * Builds the tour of the editor's main areas, which doesn't depend on what the project contains.
 * The two flags change the targets and actions of the project manager and events steps: while the
 * area is closed, the step points at what opens it and offers an action for that; once open, it
 * points at the area and the action goes away. Ids and order are the same for all flag values, so
 * an index into the list still means the same step after a panel opens.
 */
import { t } from '@foundation/i18n';
import { type GuideStep, sceneEventsTab } from './GuideStep';

export const getFixedHighlights = ({
  projectManagerOpen,
  isEventsTabActive,
}: {
  /**
   * When true, the drawer marked as open is tried first, and the plain drawer id is the fallback.
   */
  projectManagerOpen: boolean;
  isEventsTabActive: boolean;
}): GuideStep[] => [
  {
    id: 'project-manager',
    title: t('Scenes & Global Variables'),
    calloutText: t(
      'The scenes, global variables, resources and settings of your game are in the project manager.',
    ),
    targetQueries: projectManagerOpen
      ? ['[data-open="true"] > .MuiDrawer-paper', '#project-manager-drawer']
      : ['#main-toolbar-project-manager-button'],
    action: projectManagerOpen ? undefined : { id: 'project-manager', label: t('Open Project') },
  },
  {
    id: 'objects',
    title: t('Objects & Behaviors'),
    calloutText: t(
      'Drag an object onto the scene to place it. Double-click it to change its look and its behaviors.',
    ),
    targetQueries: ['#objects-list'],
  },
  {
    id: 'scene',
    title: t('Scene & Properties'),
    calloutText: t('This panel shows the properties of the scene, or of whatever you select in it.'),
    targetQueries: ['#scene-properties-editor', '#instance-properties-editor', '#object-properties-editor'],
  },
  {
    id: 'events',
    title: t('Events Logic'),
    calloutText: t('Events are the rules of your game: when their conditions are true, their actions run.'),
    targetQueries: [isEventsTabActive ? '#toolbar-add-event-button' : sceneEventsTab, '#events-editor'],
    action: isEventsTabActive ? undefined : { id: 'events', label: t('Open Events') },
  },
  {
    id: 'preview',
    title: t('Playtest Game'),
    calloutText: t('Click Preview to test your changes live.'),
    targetQueries: ['#toolbar-preview-button'],
    action: { id: 'preview', label: t('Preview') },
  },
  {
    id: 'publish',
    title: t('Save & Share'),
    calloutText: t('Save your game or click Share to publish and export.'),
    targetQueries: ['#toolbar-publish-button', '#toolbar-save-button'],
    action: { id: 'share', label: t('Share') },
  },
];
