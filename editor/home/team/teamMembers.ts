import type { Team, TeamGroup, TeamInvitation, TeamMember, TeamMembership } from '@editor/services/teams';

/** Null for what isn't loaded yet. */
export interface TeamLists {
  /** Students, archived ones too. */
  members: TeamMember[] | null;
  /** Teachers, the oldest account first. */
  admins: TeamMember[] | null;
  memberships: TeamMembership[] | null;
  groups: TeamGroup[] | null;
  invitations: TeamInvitation[] | null;
}

export interface GroupEntry {
  group: TeamGroup;
  members: TeamMember[];
}

export interface GroupedMembers {
  /** Who is in no room. */
  lobby: TeamMember[];
  /** By name. */
  rooms: GroupEntry[];
  /** Archived accounts. */
  inactive: TeamMember[];
}

const byAge = (first: TeamMember, second: TeamMember): number => first.createdAt - second.createdAt;

export const sortByAge = (members: TeamMember[]): TeamMember[] => members.toSorted(byAge);

/** Sorts students into rooms, the oldest accounts first. */
export function groupMembersByGroup({ groups, members, memberships }: TeamLists): GroupedMembers | null {
  if (!groups || !members || !memberships) return null;
  const roomOf = new Map(memberships.map((membership) => [membership.userId, membership.groups?.[0]]));
  const rooms = new Map(groups.map((group) => [group.id, { group, members: [] as TeamMember[] }]));
  const [lobby, inactive]: [TeamMember[], TeamMember[]] = [[], []];
  for (const member of sortByAge(members)) {
    if (!roomOf.has(member.id)) continue;
    const room = roomOf.get(member.id);
    if (member.deactivatedAt) inactive.push(member);
    else if (room === undefined) lobby.push(member);
    else rooms.get(room)?.members.push(member);
  }
  return {
    lobby,
    rooms: [...rooms.values()].sort((first, second) => collator.compare(first.group.name, second.group.name)),
    inactive,
  };
}

/** What a student is listed as. */
export const getMemberName = ({ username, email }: TeamMember): string => username || email;

/** Much faster than `localeCompare`. */
const collator = new Intl.Collator();

export const compareMembersByName = (first: TeamMember, second: TeamMember): number =>
  collator.compare(getMemberName(first), getMemberName(second));

/**
 * One teacher needs no seat, and archived students have none. Null until all is known; below 0 when seats were taken
 * away.
 */
export function getAvailableSeats(
  team: Team | null,
  { members, admins, invitations }: TeamLists,
): number | null {
  if (!team || !members || !admins || !invitations) return null;
  const activeCount = members.filter(({ deactivatedAt }) => !deactivatedAt).length;
  return team.seats - activeCount - (admins.length - 1) - invitations.length;
}

const quote = (value: string): string =>
  /[",\r\n]/.test(value) ? `"${value.replaceAll('"', '""')}"` : value;

export const toCsv = (rows: readonly string[][]): string =>
  rows.map((row) => row.map(quote).join(',')).join('\n');

/** With the titles of the columns, which are in the user's language. */
export const membersToCsv = (titles: string[], members: readonly TeamMember[]): string =>
  toCsv([titles, ...members.map(({ username, fullName, email }) => [username ?? '', fullName ?? '', email])]);
