/*
 * Draws one team member as a row that can be dragged by its handle. The drag carries the member
 * itself, under a type that the drop targets for rooms must share. The window size chooses between
 * two layouts: a short identity with a menu on mobile, or a full identity with a copy button and a
 * button for the projects. The row changes nothing by itself: moving the member and showing the
 * projects are left to whoever renders it.
 */
import { getFullName } from '@editor/account/users/getFullName';
import type { TeamMember } from '@editor/services/teams';
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { useCopied } from '@foundation/hooks/useCopied';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { createDragSourceAndDropTarget } from '@ui/dragAndDrop/createDragSourceAndDropTarget';
import { DragHandle } from '@ui/dragAndDrop/DragHandle';
import { CheckIcon, CollapsedIcon, CopyIcon, MoreIcon } from '@ui/icons/icons';
import { getSurfaceBackgroundColor } from '@ui/layout/Surface';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext } from 'react';
import { getMemberName } from './teamMembers';

/** What is dragged is the member. */
export const memberDragType = 'team-groups';
/**
 * Created once for the module: made inside the row, it would be a new component type on each
 * render, and React would remount the row.
 */
const DraggableMember = createDragSourceAndDropTarget<TeamMember>(memberDragType, {
  touchDragStart: 'immediate',
});

interface TeamMemberRowProps {
  member: TeamMember;
  /** Shown in a room before the service has moved the student there. */
  isTemporary?: boolean;
  /**
   * Called by the menu entry on mobile and by the button elsewhere, without arguments, so the
   * parent has to bind the member.
   */
  onListUserProjects: () => void;
}

/**
 * The wrapper could also accept drops, but canDrop refuses them, so a member can't be dropped onto
 * another member. Only the handle is connected as the drag source, which leaves the text free for
 * selection, while the identity beside it serves as the preview.
 */
export function TeamMemberRow({ member, isTemporary, onListUserProjects }: TeamMemberRowProps) {
  const { isMobile } = useWindowSize();
  const theme = useContext(UiThemeContext);
  return (
    <DraggableMember beginDrag={() => member} canDrop={() => false} drop={() => {}}>
      {({ connectDragSource, connectDragPreview }) => (
        <div
          style={{
            display: 'flex',
            alignItems: 'center',
            gap: 8,
            minHeight: 32,
            padding: '0 4px',
            borderRadius: 8,
            ...(isTemporary && { backgroundColor: getSurfaceBackgroundColor(theme, 'light') }),
          }}
        >
          {connectDragSource(
            <span data-member={member.id}>
              <DragHandle />
            </span>,
          )}
          {connectDragPreview(
            <div style={{ display: 'flex', alignItems: 'center', gap: 8, flex: 1, minWidth: 0 }}>
              {isMobile ? <ShortIdentity member={member} /> : <FullIdentity member={member} />}
            </div>,
          )}
          {isMobile ? (
            <ElementWithContextMenu
              element={
                <IconButton size="small" aria-label={t('menu')}>
                  <MoreIcon fontSize="small" />
                </IconButton>
              }
              buildMenuTemplate={() => [
                { label: t('See projects'), click: onListUserProjects },
                {
                  label: t('Copy email address'),
                  // The menu entry keeps no copied state, unlike the button in FullIdentity, which
                  // changes to a check mark.
                  click: () => void copyTextToSystemClipboard(member.email),
                },
              ]}
            />
          ) : (
            <FlatButton
              primary
              noBackground
              label={t('See projects')}
              rightIcon={<CollapsedIcon fontSize="small" />}
              aria-label={t('See projects of {name}', { name: getMemberName(member) })}
              onClick={onListUserProjects}
            />
          )}
        </div>
      )}
    </DraggableMember>
  );
}

/**
 * Names and emails are data: browser translation could alter them, so it is off, and selection is
 * on so that they can be copied by hand.
 */
const textProps = { noMargin: true, allowSelection: true, allowBrowserAutoTranslate: false } as const;

/**
 * The email gets a second line only if the member has a username. The minWidth of 0 lets this flex
 * item become narrower than its text, which the ellipsis needs.
 */
const ShortIdentity = ({ member }: { member: TeamMember }) => (
  <div style={{ minWidth: 0 }}>
    <Text {...textProps} style={textEllipsisStyle}>
      {getMemberName(member)}
    </Text>
    {member.username && (
      <Text {...textProps} size="body-small" color="secondary" style={textEllipsisStyle}>
        {member.email}
      </Text>
    )}
  </div>
);

function FullIdentity({ member }: { member: TeamMember }) {
  const { isCopied, copy } = useCopied();
  // May be empty, and then the email stands alone. The username isn't shown in this layout.
  const name = getFullName(member);
  return (
    <>
      {name && (
        <Text {...textProps} style={textEllipsisStyle}>
          {name}
        </Text>
      )}
      <Text {...textProps} color="secondary" style={textEllipsisStyle}>
        {member.email}
      </Text>
      <IconButton size="small" tooltip={msg('Copy email address')} onClick={() => copy(member.email)}>
        {isCopied ? <CheckIcon fontSize="small" /> : <CopyIcon fontSize="small" />}
      </IconButton>
    </>
  );
}
