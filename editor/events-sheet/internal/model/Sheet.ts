import type { BaseEvent, EventsList, Project } from '@core/library';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { Signal } from '@foundation/Signal';
import { Store } from '@foundation/Store';
import { createRef } from 'react';
import type { EventsSheetProps } from '../../EventsSheetProps';
import { type EventContext, locateEvent } from './eventContexts';
import { initialSheetState, type RevealRequest, type SheetDialog, type SheetState } from './SheetState';
import type { EventsSelection } from './selection';

export interface MenuRequest {
  kind: 'event' | 'instruction';
  x: number;
  y: number;
}

/** One open sheet. Operations are functions that take it; components render its store. */
export class Sheet {
  readonly store = new Store<SheetState>(initialSheetState);
  readonly area = createRef<HTMLDivElement>();
  readonly menuRequested = new Signal<MenuRequest>();
  readonly searchFocusRequested = new Signal();
  /** The user has added a new event, other than by pasting or moving. */
  readonly eventAdded = new Signal();
  /** The tab was left since a tool last changed the events: its next change starts a new highlight. */
  shouldRestartAiHighlight = false;

  /** When everything, or one event, last had to be rendered again. */
  #fullRevision = 0;
  readonly #eventRevisions = new WeakMap<object, number>();
  #wasHidden = false;

  constructor(private readonly getProps: () => EventsSheetProps) {}

  get props(): EventsSheetProps {
    return this.getProps();
  }
  get events(): EventsList {
    return this.props.events;
  }
  get scope(): EventsScope {
    return this.props.projectScopedContainersAccessor.getScope();
  }
  get project(): Project {
    return this.scope.project;
  }
  get editTarget(): EditTarget<'events'> {
    return { kind: 'events', place: this.scope, events: this.events };
  }
  get state(): SheetState {
    return this.store.getState();
  }
  get selection(): EventsSelection {
    return this.state.selection;
  }

  locate(event: BaseEvent | undefined): EventContext | undefined {
    return locateEvent(this.events, event);
  }

  /** The scope inside an event, with its local variables and those of its ancestors. */
  getAccessor(event: BaseEvent): ProjectScopedContainersAccessor {
    const accessorAt = (context: EventContext | null | undefined): ProjectScopedContainersAccessor => {
      if (!context) return this.props.projectScopedContainersAccessor;
      return enterEvent(accessorAt(context.parent), context.event);
    };
    return accessorAt(this.locate(event));
  }

  /** Lists the rows again, and renders those of the given events: by default, all. */
  refresh(changed?: Iterable<object>): void {
    const revision = this.state.revision + 1;
    if (!changed) this.#fullRevision = revision;
    for (const event of changed ?? []) this.#eventRevisions.set(event, revision);
    this.store.update({ revision });
  }

  getRevision(event: BaseEvent): number {
    return Math.max(this.#fullRevision, this.#eventRevisions.get(event) ?? 0);
  }

  setActive(isActive: boolean): void {
    if (isActive) {
      // A hidden sheet doesn't follow the rest of the project.
      if (this.#wasHidden) this.refresh();
    } else {
      this.shouldRestartAiHighlight = true;
    }
    this.#wasHidden = !isActive;
  }

  /** To call before the focused element goes away, too, so that shortcuts still reach the sheet. */
  focus(): void {
    this.area.current?.querySelector<HTMLElement>('.events-scroller')?.focus({ preventScroll: true });
  }

  /** After the focused element went away. */
  takeLostFocus(): void {
    const page = this.area.current?.ownerDocument;
    if (this.props.isActive && page?.activeElement === page?.body) this.focus();
  }

  select(selection: EventsSelection): void {
    if (selection !== this.selection) this.store.update({ selection });
  }

  /** Unfolds the ancestors of an event, and scrolls to it unless it is in view. */
  reveal(revealRequest: RevealRequest): void {
    vn.EventsListUnfolder.unfoldWhenContaining(this.events, revealRequest.event);
    this.store.update({ revealRequest });
    this.refresh([]);
  }

  openDialog(dialog: SheetDialog): void {
    this.store.update({ dialog });
  }

  closeDialog = (): void => this.store.update({ dialog: null });
}

const innerAccessors = new WeakMap<BaseEvent, [outer: object, inner: ProjectScopedContainersAccessor]>();

/** Cached, so that memoized rows get the same accessor until their event moves to another parent. */
export function enterEvent(
  outer: ProjectScopedContainersAccessor,
  event: BaseEvent,
): ProjectScopedContainersAccessor {
  if (!event.canHaveVariables()) return outer;
  const known = innerAccessors.get(event);
  if (known?.[0] === outer) return known[1];
  const inner = outer.makeNewProjectScopedContainersWithLocalVariables(event);
  innerAccessors.set(event, [outer, inner]);
  return inner;
}
