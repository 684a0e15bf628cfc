/*
 * Provides the foldable building blocks of the properties panels: a section with a title bar, a
 * framed item inside it, and the small buttons both use. Whether something is folded comes from
 * outside as a flag and a toggle, so the same components work with local state, stored panel state
 * or a flag in the project. The arrow and the title text both call that toggle, and the content is
 * rendered only while unfolded.
 */
import { CompactPropertiesSeparator } from '@editor/properties/compact/CompactPropertiesSeparator';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { AddIcon, CollapsedIcon, ExpandedIcon, OpenInNewIcon } from '@ui/icons/icons';
import type { IconProps } from '@ui/icons/outlineIcon';
import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { type ComponentType, type CSSProperties, type ReactNode, type Ref, useState } from 'react';

/**
 * A flex item doesn't shrink below its content by default. The zero minimum width lets long titles
 * be cut with an ellipsis instead of widening the panel.
 */
export const lineStyle: CSSProperties = { display: 'flex', alignItems: 'center', gap: 4, minWidth: 0 };
export const stackStyle: CSSProperties = { display: 'flex', flexDirection: 'column', gap: 8, minWidth: 0 };
/**
 * Taking the remaining width pushes the buttons after the title to the right edge.
 */
export const titleStyle: CSSProperties = { ...textEllipsisStyle, flex: 1 };

export interface TitleBarButtonProps {
  id?: string;
  icon: ComponentType<IconProps>;
  label: MessageDescriptor;
  disabled?: boolean;
  onClick(): void;
}

/**
 * The icon is renamed with a capital because JSX treats lowercase tags as HTML elements. The
 * remaining props, such as id and disabled, go to the button unchanged.
 */
export const TitleBarButton = ({ icon: Icon, label, ...props }: TitleBarButtonProps) => (
  <IconButton size="small" tooltip={label} {...props}>
    <Icon style={{ fontSize: 16 }} />
  </IconButton>
);

export interface Folding {
  isFolded: boolean;
  toggleFolded(): void;
}

/** For sections whose state isn't stored anywhere. */
export function useFolding(isInitiallyFolded: () => boolean): Folding {
  // React calls the function on the first render alone, so a later change of its answer doesn't
  // fold or unfold the section.
  const [isFolded, setFolded] = useState(isInitiallyFolded);
  return { isFolded, toggleFolded: () => setFolded(!isFolded) };
}

interface FoldableProps extends Folding {
  title: string;
  children: ReactNode;
}

/**
 * The arrow has no text, so the title serves as its accessible name and aria-expanded tells the
 * state. The browser tests find items by these two.
 */
function FoldButton({ title, isFolded, toggleFolded }: FoldableProps) {
  const Icon = isFolded ? CollapsedIcon : ExpandedIcon;
  return (
    <IconButton size="small" aria-label={title} aria-expanded={!isFolded} onClick={toggleFolded}>
      <Icon style={{ fontSize: 16 }} />
    </IconButton>
  );
}

/**
 * The callbacks double as switches: a title bar button appears only if its callback is given.
 * Callers pass undefined to withhold an action, for instance while a list is locked.
 */
interface FoldableSectionProps extends FoldableProps {
  onOpenFullEditor?(): void;
  onAdd?(): void;
}

/**
 * The label gives the section element the region role, with the title as its name. Folding
 * unmounts the children, so their local state and refs are lost until they are rendered afresh.
 */
export function FoldableSection(props: FoldableSectionProps) {
  const { title, isFolded, onOpenFullEditor, onAdd } = props;
  return (
    <section aria-label={title}>
      <CompactPropertiesSeparator />
      <div style={{ ...lineStyle, margin: '4px -4px 0' }}>
        <FoldButton {...props} />
        <Text size="sub-title" noMargin style={titleStyle} onClick={props.toggleFolded}>
          {title}
        </Text>
        {onOpenFullEditor && (
          <TitleBarButton
            icon={OpenInNewIcon}
            label={msg('Open the full editor')}
            onClick={onOpenFullEditor}
          />
        )}
        {onAdd && <TitleBarButton icon={AddIcon} label={msg('Add')} onClick={onAdd} />}
      </div>
      {!isFolded && <div style={{ ...stackStyle, marginTop: 4 }}>{props.children}</div>}
    </section>
  );
}

interface FoldableSubPanelProps extends FoldableProps {
  ref?: Ref<HTMLDivElement>;
  titleIcon?: ReactNode;
  titleBarButtons?: ReactNode;
}

/** One behavior, effect or child object inside a section. */
export const FoldableSubPanel = ({ ref, ...props }: FoldableSubPanelProps) => (
  <Surface ref={ref} background="medium">
    <div style={{ ...lineStyle, padding: 2 }}>
      <FoldButton {...props} />
      {props.titleIcon}
      <Text noMargin allowBrowserAutoTranslate={false} style={titleStyle} onClick={props.toggleFolded}>
        {props.title}
      </Text>
      {props.titleBarButtons}
    </div>
    {!props.isFolded && <div style={{ ...stackStyle, padding: '2px 8px 8px' }}>{props.children}</div>}
  </Surface>
);

/**
 * The part of the native objects needed here. Behaviors and effects both fit without a wrapper.
 */
interface FoldableItem {
  getName(): string;
  isFolded(): boolean;
  setFolded(isFolded: boolean): void;
}

/** For what stores in the project whether it is folded. */
export function FoldableItemPanel({
  item,
  ...props
}: { item: FoldableItem } & Omit<FoldableSubPanelProps, 'title' | keyof Folding>) {
  const forceUpdate = useForceUpdate();
  // Setting the flag changes the item in place, which React can't notice, so the render has to be
  // forced. The flag must be set first, as that render reads it back from the item.
  const toggleFolded = () => {
    item.setFolded(!item.isFolded());
    forceUpdate();
  };
  // Title and folding come after the spread, so the item's own values win over whatever the props
  // may carry.
  return (
    <FoldableSubPanel
      {...props}
      title={item.getName()}
      isFolded={item.isFolded()}
      toggleFolded={toggleFolded}
    />
  );
}
