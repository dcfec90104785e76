import { serve } from '../standin/serve';

// The stand-in's own key for the app's storage; a real host sets its own.
process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'standin';

const port = Number(process.env.PORT ?? 8081);
serve({ port, large: process.argv.includes('--large') }).then(
  () => console.log(`The app on its stand-in host: http://localhost:${port}`),
  (error: NodeJS.ErrnoException) => {
    console.error(
      error.code === 'EADDRINUSE' ? `Port ${port} is in use. Set another one: PORT=8090 npm start` : error,
    );
    process.exit(1);
  },
);
