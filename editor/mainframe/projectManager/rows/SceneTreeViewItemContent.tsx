/*
 * A scene's row. It opens the scene's editors, marks the start scene with a flag, and adds menu
 * entries for the scene's dialogs and for making it the start scene.
 */
import type { Layout } from '@core/library';
import { t } from '@foundation/i18n';
import Tooltip from '@mui/material/Tooltip';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { Flag } from 'lucide-react';
import type { ReactNode } from 'react';
import { ProjectItemTreeViewItemContent } from './ProjectItemTreeViewItemContent';

export class SceneTreeViewItemContent extends ProjectItemTreeViewItemContent {
  /**
   * The cast is only right as long as this class is used for nodes of the scene section.
   */
  private get scene(): Layout {
    return this.node.getItem() as Layout;
  }
  /**
   * The project keeps its start scene by name, so names are compared rather than objects.
   */
  private get isFirst(): boolean {
    return this.tree.project.getFirstLayout() === this.getName();
  }

  /**
   * A click opens both editors and focuses the scene, while the menu entries below open just one.
   */
  override onClick(): void {
    this.tree.workbench.navigation.onOpenLayout(this.getName(), {
      openSceneEditor: true,
      openEventsEditor: true,
      focusWhenOpened: 'scene',
    });
  }
  /**
   * Replaces the copy and paste of the base class, so the Duplicate entry leaves this to the tree.
   */
  protected override duplicate(): void {
    this.tree.duplicateScene(this.kind, this.node);
  }

  override renderRightComponent(): ReactNode {
    if (!this.isFirst) return null;
    const title = t('This scene will be used as the start scene.');
    return (
      <Tooltip title={title}>
        <Flag size={15} aria-label={title} style={{ margin: 5 }} />
      </Tooltip>
    );
  }

  protected override buildOwnMenu(): MenuItemTemplate[] {
    const { tree, scene } = this;
    // Exactly one of the two flags is true: for "events", the scene editor is false, the events
    // editor is true, and the focus goes to the events.
    const open = (editor: 'scene' | 'events') =>
      tree.workbench.navigation.onOpenLayout(this.getName(), {
        openSceneEditor: editor === 'scene',
        openEventsEditor: editor === 'events',
        focusWhenOpened: editor,
      });
    return [
      { label: t('Open scene editor'), click: () => open('scene') },
      { label: t('Open events sheet'), click: () => open('events') },
      { type: 'separator' },
      {
        label: t('Edit scene properties'),
        // Dialogs get the scene itself, whereas navigation goes by its name.
        click: () => tree.openDialog({ name: 'scene properties', scene }),
      },
      {
        label: t('Edit scene variables'),
        click: () => tree.openDialog({ name: 'scene variables', scene }),
      },
      { label: t('Set as start scene'), enabled: !this.isFirst, click: () => tree.setFirstScene(scene) },
      { type: 'separator' },
    ];
  }
}
