const borderTop = '1px solid var(--theme-list-item-separator-color)';

export const CompactPropertiesSeparator = () => <div style={{ borderTop, marginTop: 8 }} />;

/** Fills the rest of a title's line. */
export const CompactPropertiesLevel2Separator = () => <div style={{ borderTop, flex: 1 }} />;
