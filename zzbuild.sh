set -e
export APP_STORAGE_ENCRYPTION_KEY=testing REACT_COMPILER_LENIENT=1
[ "$1" = nobuild ] || node_modules/.bin/tsx -e "require('./scripts/buildApp').buildForBrowser('build/areas/return-zz').then(()=>process.exit(0),e=>{console.error(e);process.exit(1)})"
export WEB_BUILD=build/areas/return-zz CHROMIUM_PATH=$(node_modules/.bin/tsx -e "console.log(require('./scripts/findChromium').findChromium())")
node_modules/.bin/playwright test --config browser-tests/playwright.config.ts --workers=2 ${T:-return-order}
