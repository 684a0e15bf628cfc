import { i18n, msg, t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import Drawer from '@mui/material/Drawer';
import { IconButton } from '@ui/buttons/IconButton';
import { VerticalTabButton, verticalTabButtonMinHeight } from '@ui/buttons/VerticalTabButton';
import { CloseIcon, SettingsIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { gridMargin } from '@ui/layout/Spacer';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useWindowSize } from '@ui/window/useWindowSize';
import { Info, Menu } from 'lucide-react';
import { useContext, useState } from 'react';
import type { getHomeTabsToDisplay, HomeTab } from './homeTabs';

const MenuIcon = outlineIcon(Menu);
const AboutIcon = outlineIcon(Info);

/** In pixels. */
const homePageMenuBarWidth = 230;
const homePageMenuBarCollapsedWidth = verticalTabButtonMinHeight + 2 * gridMargin;
const homePageMobileMenuHeight = 64;

interface HomePageMenuProps {
  tabs: ReturnType<typeof getHomeTabsToDisplay>;
  activeTab: HomeTab;
  onSelectTab: (tab: HomeTab) => void;
  onOpenPreferences: () => void;
  onOpenAbout: () => void;
}

/** The sections of the home page: at its side, or at the bottom of small windows. */
export function HomePageMenu(props: HomePageMenuProps) {
  const { isMobile, isMediumScreen } = useWindowSize();
  const { home } = useContext(UiThemeContext);
  const [isDrawerOpen, setIsDrawerOpen] = useState(false);
  if (isMobile) return <BottomBar {...props} />;

  return (
    <>
      <div
        style={{
          display: 'flex',
          flexDirection: 'column',
          flexShrink: 0,
          boxSizing: 'border-box',
          width: isMediumScreen ? homePageMenuBarCollapsedWidth : homePageMenuBarWidth,
          padding: gridMargin,
          borderRight: `1px solid ${home.separator.color}`,
          backgroundColor: home.header.backgroundColor,
          pointerEvents: 'all',
        }}
      >
        {isMediumScreen && (
          <IconButton size="small" tooltip={msg('Menu')} onClick={() => setIsDrawerOpen(true)}>
            <MenuIcon fontSize="small" />
          </IconButton>
        )}
        <MenuEntries {...props} areLabelsHidden={isMediumScreen} />
      </div>
      {isMediumScreen && (
        <Drawer
          open={isDrawerOpen}
          onClose={() => setIsDrawerOpen(false)}
          slotProps={{
            paper: {
              className: 'safe-area-aware-left-container',
              style: {
                boxSizing: 'border-box',
                width: 250,
                padding: gridMargin,
                backgroundColor: home.header.backgroundColor,
              },
            },
          }}
        >
          <div style={{ display: 'flex', justifyContent: 'flex-end' }}>
            <IconButton size="small" tooltip={msg('Close')} onClick={() => setIsDrawerOpen(false)}>
              <CloseIcon fontSize="small" />
            </IconButton>
          </div>
          <MenuEntries
            {...props}
            onSelectTab={(tab) => {
              props.onSelectTab(tab);
              setIsDrawerOpen(false);
            }}
          />
        </Drawer>
      )}
    </>
  );
}

function MenuEntries({
  tabs,
  activeTab,
  onSelectTab,
  onOpenPreferences,
  onOpenAbout,
  areLabelsHidden,
}: HomePageMenuProps & { areLabelsHidden?: boolean }) {
  const { productName } = ProductConfig;
  return (
    <>
      {tabs.map(({ tab, label, id, Icon }) => (
        <VerticalTabButton
          key={tab}
          id={id}
          label={i18n._(label)}
          getIcon={(iconProps) => <Icon {...iconProps} />}
          isActive={tab === activeTab}
          hideLabel={areLabelsHidden}
          onClick={() => onSelectTab(tab)}
        />
      ))}
      <div style={{ flex: 1 }} />
      <VerticalTabButton
        id="settings"
        label={t('Preferences')}
        getIcon={(iconProps) => <SettingsIcon {...iconProps} />}
        isActive={false}
        hideLabel={areLabelsHidden}
        onClick={onOpenPreferences}
      />
      <VerticalTabButton
        id="about-varnoth"
        label={t('About {productName}', { productName })}
        getIcon={(iconProps) => <AboutIcon {...iconProps} />}
        isActive={false}
        hideLabel={areLabelsHidden}
        onClick={onOpenAbout}
      />
    </>
  );
}

function BottomBar({ tabs, activeTab, onSelectTab }: HomePageMenuProps) {
  const { home, text } = useContext(UiThemeContext);
  return (
    <div
      style={{
        display: 'flex',
        flexShrink: 0,
        height: homePageMobileMenuHeight,
        boxSizing: 'border-box',
        borderTop: `1px solid ${home.separator.color}`,
        backgroundColor: home.header.backgroundColor,
        pointerEvents: 'all',
      }}
    >
      {tabs.map(({ tab, label, id, Icon }) => {
        const color =
          tab === activeTab ? 'var(--theme-icon-button-selected-background-color)' : 'transparent';
        return (
          <button
            key={tab}
            id={id}
            type="button"
            onClick={() => onSelectTab(tab)}
            style={{
              flex: 1,
              display: 'flex',
              flexDirection: 'column',
              alignItems: 'center',
              justifyContent: 'center',
              gap: 2,
              border: 0,
              borderTop: `3px solid ${color}`,
              backgroundColor: 'transparent',
              color: tab === activeTab ? text.color.primary : text.color.secondary,
              font: 'inherit',
              fontSize: 12,
            }}
          >
            <Icon fontSize="small" />
            {i18n._(label)}
          </button>
        );
      })}
    </div>
  );
}
