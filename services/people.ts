/** The people whom the local services know from the start. Each signs in with the address and the password here. */
export const people = {
  /** Has made games for a while. */
  ada: {
    id: 'ada-0000000000000000000001',
    email: 'ada@example.org',
    password: 'ada-password',
    username: 'Ada',
  },
  /** Works on Ada's games too. */
  ben: {
    id: 'ben-0000000000000000000002',
    email: 'ben@example.org',
    password: 'ben-password',
    username: 'Ben',
  },
  /** A teacher. */
  cleo: {
    id: 'cleo-000000000000000000003',
    email: 'cleo@example.org',
    password: 'cleo-password',
    username: 'Cleo',
  },
  /** A student of Cleo's. */
  dan: {
    id: 'dan-0000000000000000000004',
    email: 'dan@example.org',
    password: 'dan-password',
    username: 'Dan',
  },
} as const;
