import path from 'node:path';
import { serve } from '../standin/serve';

// The stand-in's own key for the app's storage; a real host sets its own.
process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'standin';

// Whoever ends npm ends npm's shell with it, but not what the shell has started.
const shell = process.ppid;
if (process.env.npm_command) {
  setInterval(() => {
    if (process.ppid !== shell) process.exit();
  }, 500);
}

const port = Number(process.env.PORT ?? 8081);
const build = process.argv.find(option => option.startsWith('--build='))?.slice('--build='.length);
serve({ port, large: process.argv.includes('--large'), build: build && path.resolve(build) }).then(
  () => console.log(`The app on its stand-in host: http://localhost:${port}`),
  (error: NodeJS.ErrnoException) => {
    console.error(
      error.code === 'EADDRINUSE' ? `Port ${port} is in use. Set another one: PORT=8090 npm start` : error,
    );
    process.exit(1);
  },
);
