import type { BehaviorMetadata, MapStringPropertyDescriptor } from '@core/library';
import type { StringField } from '@editor/properties/schema/PropertiesEditorField';
import { getHelpLink } from '@foundation/helpLinks';
import { useDebouncedCallback } from '@foundation/hooks/useDebouncedCallback';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { type MessageDescriptor, msg, Trans, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { styled } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import { CompactTextField } from '@ui/compactFields/CompactTextField';
import { HelpIcon, OpenInNewIcon } from '@ui/icons/icons';
import type { IconProps } from '@ui/icons/outlineIcon';
import { ScrollView, type ScrollViewHandle } from '@ui/layout/ScrollView';
import { ListIcon } from '@ui/lists/ListIcon';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import {
  type ComponentType,
  type KeyboardEventHandler,
  type ReactNode,
  useLayoutEffect,
  useRef,
} from 'react';
import { lineStyle, stackStyle, TitleBarButton, titleStyle } from './FoldableSection';
import type { PanelState } from './usePanelState';

const scrollSaveDelayMs = 300;

/** Restores the scroll position on mount: give the panel a key for what it shows. */
export function PanelScrollView({
  id,
  state,
  onKeyDown,
  onFocus,
  children,
}: {
  id: string;
  state?: PanelState;
  onKeyDown?: KeyboardEventHandler<HTMLElement>;
  onFocus?: () => void;
  children: ReactNode;
}) {
  const view = useRef<ScrollViewHandle>(null);
  const restore = useStableCallback(() => {
    const position = state?.read().scrollPosition;
    // Scrolling forces a layout.
    if (position) view.current?.scrollBy(position);
  });
  useLayoutEffect(restore, [restore]);
  const panel = useRef<HTMLDivElement>(null);
  // Undo makes the panel give way to another while one of its fields has the focus: the editor keeps hearing the keys.
  useLayoutEffect(() => {
    const element = panel.current;
    return () => {
      if (element?.contains(element.ownerDocument.activeElement))
        element.parentElement?.closest<HTMLElement>('[tabindex]')?.focus({ preventScroll: true });
    };
  }, []);
  const save = useDebouncedCallback(
    () => state?.write({ scrollPosition: view.current?.getDomElement()?.scrollTop ?? 0 }),
    scrollSaveDelayMs,
  );
  return (
    <ScrollView ref={view} autoHideScrollbar onScroll={save} style={{ overflowX: 'hidden' }}>
      <div
        ref={panel}
        id={id}
        role="group"
        // Takes the focus from its fields when a toolbar is clicked.
        tabIndex={onKeyDown && -1}
        onKeyDown={onKeyDown}
        onFocus={onFocus}
        style={{ padding: 8, outline: 0 }}
      >
        {children}
      </div>
    </ScrollView>
  );
}

/** It is what is edited, so it must be easy to read, although it can't be changed here. */
const Name = styled('div')({
  display: 'flex',
  '&& .disabled': { opacity: 1, '--theme-toolbar-separator-color': 'transparent' },
  '&& .compactTextField': { background: 'none' },
  '&& .compactTextField > input': { paddingLeft: 0, fontSize: 14, fontWeight: 600 },
});

interface PanelHeaderProps {
  icon: ComponentType<IconProps>;
  title: string;
  helpPagePath: string;
  /** Read-only: things are renamed in their lists. */
  name?: string;
}

export function PanelHeader({ icon: Icon, title, helpPagePath, name }: PanelHeaderProps) {
  const helpLink = getHelpLink(helpPagePath);
  return (
    <div style={{ ...stackStyle, gap: 4 }}>
      <div style={{ ...lineStyle, minHeight: 26 }}>
        <Icon style={{ fontSize: 18 }} />
        <Text noMargin style={titleStyle}>
          {title}
        </Text>
        {helpLink && (
          <TitleBarButton
            icon={HelpIcon}
            label={msg('Help')}
            onClick={() => EditorWindow.openExternalURL(helpLink)}
          />
        )}
      </div>
      {name !== undefined && (
        <Name>
          <CompactTextField disabled aria-label={t('Name')} value={name} onChange={() => {}} />
        </Name>
      )}
    </div>
  );
}

export const Hint = ({ children }: { children: ReactNode }) => (
  <Text size="body2" align="center" color="secondary">
    {children}
  </Text>
);

/** The marked words of the message link to a help page. */
export function TextWithHelpLink({ id, helpPagePath }: { id: string; helpPagePath: string }) {
  const href = getHelpLink(helpPagePath);
  const link = href ? (
    <Link key="help" href={href} onClick={() => EditorWindow.openExternalURL(href)}>
      {null}
    </Link>
  ) : (
    <span key="help" />
  );
  return <Trans id={id} components={[link]} />;
}

export const BehaviorIcon = ({ metadata }: { metadata: BehaviorMetadata }) =>
  metadata.getIconFilename() ? (
    <span title={metadata.getFullName()} style={{ display: 'flex' }}>
      <ListIcon src={metadata.getIconFilename()} iconSize={16} />
    </span>
  ) : null;

/** Nothing for a type that declares no label for it. */
export const FullEditorButton = ({ label, onClick }: { label: string; onClick(): void }) =>
  label ? (
    <FlatButton
      fullWidth
      primary
      label={label}
      rightIcon={<OpenInNewIcon style={{ fontSize: 16 }} />}
      onClick={onClick}
    />
  ) : null;

interface PropertiesHolder {
  getProperties(): MapStringPropertyDescriptor;
  updateProperty(name: string, value: string): unknown;
}

/** How a schema reads and writes configurations, behaviors and their shared data. */
export const accessProperties = {
  getPropertyValue: (holder: PropertiesHolder, name: string) => holder.getProperties().get(name).getValue(),
  onUpdateProperty: (holder: PropertiesHolder, name: string, value: string) =>
    void holder.updateProperty(name, value),
};

export const toChoices = (choices: Record<string, MessageDescriptor>) =>
  Object.entries(choices).map(([value, { id }]) => ({ value, label: id }));

/** A select for the getter and setter of a property. */
export const choiceField = <Name extends string>(
  property: Name,
  label: string,
  choices: Record<string, MessageDescriptor>,
): StringField<Record<`get${Name}`, () => string> & Record<`set${Name}`, (value: string) => void>> => ({
  name: property,
  valueType: 'string',
  getLabel: () => label,
  getChoices: () => toChoices(choices),
  getValue: (item: Record<`get${Name}`, () => string>) => item[`get${property}`](),
  setValue: (item: Record<`set${Name}`, (value: string) => void>, value) => item[`set${property}`](value),
});
