/*
 * A row that runs a given callback when clicked. It has no menu and can't be renamed, moved or
 * deleted, since the base class's empty defaults stay in place.
 */
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { ProjectTreeItemContent } from './ProjectTreeItem';

/** Opens one of the game's settings. */
export class ProjectActionTreeViewItemContent extends ProjectTreeItemContent {
  constructor(
    private readonly id: string,
    private readonly label: MessageDescriptor,
    private readonly icon: string,
    private readonly run: () => void,
    private readonly goToOpenedTab?: () => void,
  ) {
    super();
  }

  getId(): string {
    return this.id;
  }
  getName(): string {
    return i18n._(this.label);
  }
  override getThumbnail(): string {
    return this.icon;
  }
  override onClick(): void {
    this.run();
  }
  /**
   * Does nothing for rows created without this callback.
   */
  override edit(): void {
    this.goToOpenedTab?.();
  }
}
