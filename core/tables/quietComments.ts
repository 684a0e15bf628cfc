/** The saved colours of the comments in starter games: quieter than new ones, since their rules matter more. */
export const quietComment = { backgroundColor: '72;66;44', textColor: '240;231;200' };
/** The same for light themes. */
export const quietLightComment = {
  backgroundColor: quietComment.textColor,
  textColor: quietComment.backgroundColor,
};
