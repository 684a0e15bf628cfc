/*
 * Checks how students are grouped, how free seats are counted and how the CSV is quoted. The first
 * two tests share `lists`, whose members each stand for one case, and replace a single list by
 * null to check the unloaded state.
 */
import type { Team, TeamMember } from '@editor/services/teams';
import { expect, it } from 'vitest';
import { getAvailableSeats, groupMembersByGroup, membersToCsv, type TeamLists } from './teamMembers';

/**
 * `other` is spread last, so that it can override any default.
 */
const member = (id: string, createdAt: number, other: Partial<TeamMember> = {}): TeamMember => ({
  id,
  email: `${id}@class`,
  username: null,
  createdAt,
  ...other,
});
/**
 * `unknown` has no membership and `elsewhere` is in a group that doesn't exist. Neither shows up
 * in the groups, yet both take a seat.
 */
const lists: TeamLists = {
  members: [
    member('young', 3),
    member('old', 1),
    member('moved', 2),
    member('gone', 4, { deactivatedAt: 5 }),
    member('unknown', 6),
    member('elsewhere', 7),
  ],
  memberships: [
    { userId: 'young' },
    { userId: 'old', groups: [] },
    { userId: 'moved', groups: ['b', 'a'] },
    { userId: 'gone', groups: ['a'] },
    { userId: 'elsewhere', groups: ['deleted'] },
  ],
  groups: [
    { id: 'b', name: 'Zebras' },
    { id: 'a', name: 'Apes' },
  ],
  admins: [member('teacher', 0), member('second', 0)],
  invitations: [{ email: 'guest@home', userId: 'guest' }],
};

it('sorts students into the lobby, rooms and the archive', () => {
  const { lobby, rooms, inactive } = groupMembersByGroup(lists)!;
  expect(lobby.map(({ id }) => id)).toEqual(['old', 'young']);
  // `moved` is in two groups and goes to the first, `b`. Apes stays empty because `gone` is
  // archived, but is listed all the same.
  expect(rooms.map(({ group, members }) => [group.name, members.map(({ id }) => id)])).toEqual([
    ['Apes', []],
    ['Zebras', ['moved']],
  ]);
  expect(inactive.map(({ id }) => id)).toEqual(['gone']);
  expect(groupMembersByGroup({ ...lists, memberships: null })).toBeNull();
});

it('counts a seat for each active student, further teacher and invitation', () => {
  const team: Team = { id: 'team', seats: 10 };
  // 10 seats - 5 active students - 1 further teacher - 1 invitation = 3.
  expect(getAvailableSeats(team, lists)).toBe(3);
  expect(getAvailableSeats(team, { ...lists, invitations: null })).toBeNull();
});

it('quotes what would break the table', () => {
  const students = [
    member('a', 1, { username: 'Ann', fullName: 'Lee, "Ann"' }),
    member('b', 2, { fullName: 'Two\nlines' }),
  ];
  expect(membersToCsv(['Username', 'Full Name', 'Email'], students)).toBe(
    'Username,Full Name,Email\nAnn,"Lee, ""Ann""",a@class\n,"Two\nlines",b@class',
  );
});
