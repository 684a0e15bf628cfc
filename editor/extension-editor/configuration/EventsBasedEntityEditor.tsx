/*
 * Shows the form of a custom behavior or object, followed by one section for each of its property
 * lists. Parents steer it through a handle that scrolls to the top or to a property. Revealing a
 * property and adding one both end in the same state, a request that is passed down to the
 * sections, where the rows are. Edits go through a shared change function made for the scope.
 */
import type { NamedPropertyDescriptor } from '@core/library';
import { addProperty, getPropertyLists, type PropertyList } from '@editor/extensions/edits/properties';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { useStableCallbacks } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { AddIcon } from '@ui/icons/icons';
import { Column } from '@ui/layout/Column';
import { ScrollView, type ScrollViewHandle } from '@ui/layout/ScrollView';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { Fragment, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { EventsBasedEntityPropertiesEditor } from './internal/EventsBasedEntityPropertiesEditor';
import { EventsBasedBehaviorEditor, EventsBasedObjectEditor } from './internal/entityForms';
import { Fields, FieldsLine, type RevealRequest } from './internal/fields';
import { getPropertyListTitle } from './internal/propertyRows';
import { useDeclarationEdits } from './internal/useDeclarationEdits';

export type EventsBasedEntityEditorHandle = {
  scrollToConfiguration(): void;
  scrollToProperty(name: string, isSharedProperties: boolean): void;
  /** Scrolls to the property and focuses it. */
  focusOnProperty(name: string, isSharedProperties: boolean): void;
};

interface EventsBasedEntityEditorProps {
  ref?: Ref<EventsBasedEntityEditorHandle>;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /**
   * Tells the parent which property has the focus, so that it can select the same one elsewhere.
   */
  onFocusProperty?(name: string, isSharedProperties: boolean): void;
  onOpenCustomObjectEditor(): void;
  shouldHideAddPropertyButton?: boolean;
}

/** The configuration and the properties of the scope's custom behavior or object. */
export function EventsBasedEntityEditor({
  ref,
  projectScopedContainersAccessor: accessor,
  ...props
}: EventsBasedEntityEditorProps) {
  const scope = accessor.getScope();
  const { eventsBasedBehavior: behavior, eventsBasedObject: object } = scope;
  const change = useDeclarationEdits(scope);
  const { isMobile } = useWindowSize();
  const scrollView = useRef<ScrollViewHandle>(null);
  // Each request is a new object, so asking twice for the same property is still a change of
  // state.
  const [revealed, setRevealed] = useState<RevealRequest<NamedPropertyDescriptor> | null>(null);

  // Finds the list by its shared flag, then the property by name. An own and a shared property may
  // thus have the same name. If the list or the name doesn't exist, the previous request stays.
  function reveal(name: string, isShared: boolean, shouldFocus: boolean): void {
    const properties = getPropertyLists(accessor).find((list) => list.isShared === isShared)?.properties;
    if (properties?.has(name)) setRevealed({ item: properties.get(name), shouldFocus });
  }
  // One handle serves for the whole life of the component. A parent that keeps it in state, as the
  // properties dialog does, would otherwise get a new one with each render and run its effects
  // again.
  const handle = useStableCallbacks<EventsBasedEntityEditorHandle>({
    scrollToConfiguration: () => scrollView.current?.scrollToPosition(0),
    scrollToProperty: (name, isShared) => reveal(name, isShared, false),
    focusOnProperty: (name, isShared) => reveal(name, isShared, true),
  });
  useImperativeHandle(ref, () => handle, []);

  // Placed after the hooks, which must run in each render. A deleted entity, or a scope with
  // neither a behavior nor an object, shows nothing, and its lists are not read.
  if (!(behavior ?? object)?.isAlive) return null;
  const lists = getPropertyLists(accessor);
  // The first list belongs to the entity itself: its form takes it, and so does the button for
  // small windows.
  const [own] = lists;
  // The new property is revealed at once with the focus, so that the user can go on typing. The
  // sections and the button below share this.
  const add = (list: PropertyList) => setRevealed({ item: addProperty(list), shouldFocus: true });
  return (
    <Column key={own.entity.ptr} noMargin expand useFullHeight noOverflowParent>
      <ScrollView ref={scrollView} autoHideScrollbar>
        <Fields style={{ maxWidth: 800, margin: '0 auto', padding: 16 }}>
          {behavior ? (
            <EventsBasedBehaviorEditor list={own} change={change} behavior={behavior} />
          ) : (
            object && (
              <EventsBasedObjectEditor
                list={own}
                change={change}
                object={object}
                onOpenCustomObjectEditor={props.onOpenCustomObjectEditor}
              />
            )
          )}
          {lists.map((list) => (
            <Fragment key={list.properties.ptr}>
              <Text size="block-title">{getPropertyListTitle(list)}</Text>
              <EventsBasedEntityPropertiesEditor
                list={list}
                change={change}
                revealed={revealed}
                onAdd={() => add(list)}
                onFocusProperty={props.onFocusProperty}
              />
            </Fragment>
          ))}
        </Fields>
      </ScrollView>
      {isMobile && !props.shouldHideAddPropertyButton && (
        <FieldsLine style={{ padding: 8, justifyContent: 'flex-end' }}>
          <RaisedButton primary icon={<AddIcon />} label={t('Add a property')} onClick={() => add(own)} />
        </FieldsLine>
      )}
    </Column>
  );
}
