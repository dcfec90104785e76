import type { HostPart } from './Phone';

/** The lines stay among the host's calls. */
export const appLogger: HostPart = { module: { network() {}, info() {} } };
