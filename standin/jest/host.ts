import { type CompanySettings, stockFormatOf } from '../company/configuration';
import { openDatabase } from '../database/openDatabase';
import { sqlParams } from '../database/sqlParams';
import { createHost, type Host } from '../host/createHost';
import { localDatabase } from '../host/localDatabase';
import { installHostModules } from '../host/registry';
import { startBusinessServer } from '../server/businessServer';

type TestServer = Awaited<ReturnType<typeof startBusinessServer>>;

/** A new host without a server: its database is out of reach, everything else answers. */
export function installTestHost(
  serverUrl = 'http://standin.invalid',
  sessionId = 'session-1',
  settings?: CompanySettings,
): Host {
  const host = createHost({
    serverUrl,
    sessionId,
    company: settings,
    database: localDatabase(async () => {
      const response = await fetch(`${serverUrl}/standin/database`);
      const database = await openDatabase(new Uint8Array(await response.arrayBuffer()));
      return { exec: (sql, params) => database.exec(sql, sqlParams(params)) };
    }),
  });
  installHostModules(host.modules);
  return host;
}

/**
 * A new host on a business server with the sample company; closed after the file's tests. With settings such as
 * {sale: {storage_format: "2"}} the company differs in those.
 */
export function withSampleCompany(settings?: CompanySettings): {
  server: TestServer;
  host: Host;
  baseQuery: Record<string, string>;
} {
  const company = {} as { server: TestServer; host: Host; baseQuery: Record<string, string> };
  beforeAll(async () => {
    company.server = await startBusinessServer();
    company.baseQuery = company.server.logIn();
    company.server.countStock(stockFormatOf(settings));
    company.host = installTestHost(company.server.url, company.baseQuery.session_id, settings);
  });
  afterAll(() => company.server.close());
  return company;
}
