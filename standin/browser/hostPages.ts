/** Shows in place of a host page what page the app asked for, and with what. */
export function showHostPage(url: string): void {
  const address = new URL(url.replace('qxapp://', 'https://'));
  const page = document.createElement('dialog');
  page.className = 'host-page';
  const rows = [...address.searchParams].map(([name, value]) => `${name}: ${value}`);
  const title = document.createElement('h1');
  title.textContent = `${address.hostname}${address.pathname}`;
  const parameters = document.createElement('pre');
  parameters.textContent = rows.join('\n');
  const close = document.createElement('button');
  close.textContent = 'Close';
  close.onclick = () => page.remove();
  page.append(title, parameters, close);
  document.body.append(page);
  page.show();
}
