/*
 * Shows a translated hint as a row. Everything else keeps the base class's defaults, so clicking
 * it does nothing and it belongs to no section.
 */
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { ProjectTreeItemContent } from './ProjectTreeItem';

/** The placeholder row of an empty section. */
export class ProjectPlaceholderTreeViewItemContent extends ProjectTreeItemContent {
  constructor(
    private readonly id: string,
    private readonly text: MessageDescriptor,
  ) {
    super();
  }

  getId(): string {
    return this.id;
  }
  getName(): string {
    return i18n._(this.text);
  }
}
