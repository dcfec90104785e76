/*
 * Renders the hostRoutes as links that load this page again with a route in the address. No choice
 * is kept here: a link carries it all in its query, which the start code reads after the reload.
 */
import { createRoot } from 'react-dom/client';
import { hostRoutes } from './hostRoutes';

/** What a developer finds at the bare address: every page on which the host may start the app. */
export function showStartPage(root: HTMLElement): void {
  createRoot(root).render(<StartPage />);
}

function StartPage() {
  return (
    <main className="start">
      <h1>Stand-in host</h1>
      <p>
        The pages on which the host starts the app, in English or Chinese. Escape is the phone’s back button;
        F2 opens a panel that plays its keyboard, its camera and the host’s notices and shows what the host
        was asked. With &company={'{"sale":{"storage_format":"2"}}'} in the address the company sells by the
        carton; other settings go the same way. With &rfid=xinda or &rfid=yuanwanggu the phone is a terminal
        with that RFID reader. With &scanner=infrared, both or none it reads codes by other means than its
        camera.
      </p>
      <ul>
        {hostRoutes.map(({ route, params }) => {
          // Params travel as encoded JSON, so that an & or # within them can't end the value:
          // {"id":5} becomes &params=%7B%22id%22%3A5%7D. A route without params gets no such part.
          const address = `?route=${route}${params ? `&params=${encodeURIComponent(JSON.stringify(params))}` : ''}`;
          return (
            <li key={route}>
              <a href={address}>{route}</a> <a href={`${address}&lang=zh`}>中文</a>
            </li>
          );
        })}
      </ul>
    </main>
  );
}
