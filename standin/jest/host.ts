import { type CompanySettings, stockFormatOf } from '../company/configuration';
import { openDatabase } from '../database/openDatabase';
import { sqlParams } from '../database/sqlParams';
import { createHost, type Host } from '../host/createHost';
import { type LocalDatabase, localDatabase } from '../host/localDatabase';
import { installHostModules } from '../host/registry';
import { startBusinessServer } from '../server/businessServer';

type TestServer = Awaited<ReturnType<typeof startBusinessServer>>;

/** A new host. Without a server its database knows no rows: one out of reach would be asked again after the test. */
export function installTestHost(serverUrl = '', sessionId = 'session-1', settings?: CompanySettings): Host {
  const host = createHost({
    serverUrl: serverUrl || 'http://standin.invalid',
    sessionId,
    company: settings,
    database: serverUrl ? databaseOf(serverUrl) : { query: async () => [] },
  });
  installHostModules(host.modules);
  return host;
}

function databaseOf(serverUrl: string): LocalDatabase {
  return localDatabase(async () => {
    const response = await fetch(`${serverUrl}/standin/database`);
    const database = await openDatabase(new Uint8Array(await response.arrayBuffer()));
    return { exec: (sql, params) => database.exec(sql, sqlParams(params)) };
  });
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
