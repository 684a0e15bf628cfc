import ButtonBase from '@mui/material/ButtonBase';
import { type ReactNode, useContext } from 'react';
import { Text } from '../text/Text';
import { UiThemeContext } from '../themes/UiThemeContext';

interface EditorsWithBottomTabBarProps<Value extends string> {
  tabs: {
    value: Value;
    label: string;
    getIcon(props: { color: 'inherit'; fontSize: 'medium' }): ReactNode;
    renderEditor(): ReactNode;
  }[];
  currentTab: Value;
  onChangeTab(value: Value): void;
}

/** The panes of an editor in a small window, one at a time. All stay mounted. */
export function EditorsWithBottomTabBar<Value extends string>(props: EditorsWithBottomTabBarProps<Value>) {
  const { tabs, currentTab, onChangeTab } = props;
  const { paper, home } = useContext(UiThemeContext);
  return (
    <div style={{ display: 'flex', flexDirection: 'column', flex: 1, minWidth: 0 }}>
      {tabs.map(({ value, renderEditor }) => (
        <div
          key={value}
          role="tabpanel"
          style={{ display: value === currentTab ? 'flex' : 'none', flex: 1, minHeight: 0 }}
        >
          {renderEditor()}
        </div>
      ))}
      <div
        role="tablist"
        style={{
          display: 'flex',
          flexShrink: 0,
          height: 64,
          backgroundColor: paper.backgroundColor.medium,
          borderTop: `1px solid ${home.separator.color}`,
        }}
      >
        {tabs.map(({ value, label, getIcon }) => {
          const isCurrent = value === currentTab;
          return (
            <ButtonBase
              key={value}
              role="tab"
              aria-selected={isCurrent}
              disableRipple
              onClick={() => onChangeTab(value)}
              style={{
                flex: 1,
                flexDirection: 'column',
                gap: 2,
                borderTop: `3px solid ${isCurrent ? 'var(--theme-icon-button-selected-background-color)' : 'transparent'}`,
                color: isCurrent ? 'var(--theme-text-default-color)' : 'var(--theme-text-secondary-color)',
              }}
            >
              {getIcon({ color: 'inherit', fontSize: 'medium' })}
              <Text noMargin displayInlineAsSpan size="body-small" color="inherit">
                {label}
              </Text>
            </ButtonBase>
          );
        })}
      </div>
    </div>
  );
}
