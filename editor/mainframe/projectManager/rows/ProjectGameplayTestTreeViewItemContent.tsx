/*
 * A gameplay test's row, which opens the test when clicked and can also run it. The button at its
 * right end and the Run menu entry share one method, and both callbacks get the test by name
 * within the project's scope.
 */
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { PlayIcon } from '@ui/icons/icons';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { ReactNode } from 'react';
import { ProjectItemTreeViewItemContent } from './ProjectItemTreeViewItemContent';

const scope = { type: 'project' } as const;

export class ProjectGameplayTestTreeViewItemContent extends ProjectItemTreeViewItemContent {
  override onClick(): void {
    this.tree.workbench.projectItems.gameplayTestsCallbacks.onOpenGameplayTest(scope, this.getName());
  }
  private run(): void {
    this.tree.workbench.projectItems.gameplayTestsCallbacks.onRunGameplayTest(scope, this.getName());
  }

  override renderRightComponent(): ReactNode {
    return (
      <IconButton
        size="small"
        tooltip={msg('Run the test')}
        onClick={(event) => {
          // Without this the click would bubble up to the row and open the test as well.
          event.stopPropagation();
          this.run();
        }}
      >
        <PlayIcon fontSize="small" />
      </IconButton>
    );
  }
  protected override buildOwnMenu(): MenuItemTemplate[] {
    return [{ label: t('Run'), click: () => this.run() }, { type: 'separator' }];
  }
}
