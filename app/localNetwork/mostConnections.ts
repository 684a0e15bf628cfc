/**
 * For each server that anybody on this computer or in its network can reach. Each connection takes one of the files that
 * this process may have open: with too many, the user couldn't save any more.
 */
export const mostConnections = 500;
