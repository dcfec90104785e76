/*
 * Draws the scanning screen and wires its parts together. Codes from the camera, the infrared
 * scanner and the album all end in the scanner's scan function and share one set of turns. While a
 * turn is taken, isBusy is true and the camera pauses. An order that the scanner reports as a
 * mismatch goes to preCreation.offer, and its popups are drawn here. The parts outside React are
 * made once and get the newest props after each render.
 */
import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { Path } from 'react-native-svg';
import { smartGoBack } from '#/bridge/nativeHelpers';
import { useAppBridge } from '#/bridge/useAppBridge';
import type { FactoryClassId } from '#/instock-lookups/instockModes';
import { CameraNotice } from '#/ui/camera/CameraNotice';
import { ORDER_CODE_FORMATS, PRODUCT_CODE_FORMATS } from '#/ui/camera/ScanCamera';
import { ScanView } from '#/ui/camera/ScanView';
import { TorchButton } from '#/ui/camera/TorchButton';
import { useScanCamera } from '#/ui/camera/useScanCamera';
import { BackArrowIcon } from '#/ui/icons/BackArrowIcon';
import { Icon } from '#/ui/icons/Icon';
import { SettingsIcon } from '#/ui/icons/SettingsIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useScreenFocused } from '#/ui/useScreenFocused';
import { useAppActive } from '#/utils/useAppActive';
import { createPreCreation, type PreCreationPage } from '../preCreation/createPreCreation';
import { PreCreationPopups } from '../preCreation/PreCreationPopups';
import { createScanTurns } from '../scanTurns';
import { type CodeScannerPage, createCodeScanner } from './createCodeScanner';
import { createScanSource } from './createScanSource';
import { DefaultScanTypePopup } from './DefaultScanTypePopup';
import { ScannerButton } from './ScannerButton';
import { ScanTips } from './ScanTips';
import { ScanTypeTabs } from './ScanTypeTabs';
import { INFRARED_HINT_TOP, labelFrame, orderFrame } from './scanFrame';
import type { ScanType } from './scanTypes';
import { useScanTypes } from './useScanTypes';

interface CodeScannerParams {
  /** Of the goods whose orders are scanned. */
  factoryClassId?: FactoryClassId;
  /** Counts where the factory class says nothing. */
  scanType?: string;
  /** Products are scanned one after another: the page of each lies on top until it closes. */
  resumeProductScanOnReturn?: boolean;
}

/**
 * Makes the route known to ScreenProps. Undefined is allowed, so the screen can be opened without
 * params and route.params needs its question mark.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    CodeScanner: CodeScannerParams | undefined;
  }
}

const SCREEN_NAME = 'CodeScanner';
/**
 * Outlines for a 24 by 24 view box. The button shows the source it would switch to, not the one in
 * use.
 */
const CAMERA_LINES = 'M3 7h4l2-3h6l2 3h4v12H3ZM12 9.5a3.5 3.5 0 1 0 .1 0';
const INFRARED_LINES = 'M4 8V4h4M16 4h4v4M20 16v4h-4M8 20H4v-4M2 12h20';

/** Scans a supplier's sale order, whose goods then come in, or a product's label, whose page then opens. */
export function CodeScanner({ navigation, route }: ScreenProps<'CodeScanner'>) {
  const t = useTranslate();
  const isFocused = useScreenFocused(navigation);
  // The hook has to stand on the left: behind isFocused it would be skipped on a covered screen,
  // and the order of hooks would change between renders.
  const isInFront = useAppActive() && isFocused;
  // Spreading undefined params gives an empty object, so the hook gets an object either way.
  const types = useScanTypes({ ...route.params });
  const hasTypes = types.offered.length > 0;
  const isProductScan = types.current === 'product';
  // Stays true while another screen is in front. The popup also asks for isFocused, so it hides
  // with the screen and comes back with it.
  const [isChoosingDefault, setChoosingDefault] = useState(false);

  const bridge = useAppBridge();
  // The rest that lands in infrared is the state of the infrared scanner, such as
  // isInfraredRunning. An undefined scanType makes the scanner ignore each code.
  const { turns, scanner, scanSource, preCreation, isBusy, isAlbumOpen, source, isSettled, ...infrared } =
    useScanner({
      navigation,
      bridge,
      scanType: hasTypes ? types.current : undefined,
      resumesAfterProduct: route.params?.resumeProductScanOnReturn === true,
    });

  // The camera rests until the scan source has settled, so it doesn't read before it is known
  // whether infrared takes over. Permission is also asked for when types.hasNone, because without
  // offered types the source below is not armed.
  const scanCamera = useScanCamera({
    screenName: SCREEN_NAME,
    frame: isProductScan ? labelFrame : orderFrame,
    isPaused: !isSettled || source !== 'camera' || isBusy || isAlbumOpen || !hasTypes,
    asksPermission: source === 'camera' && (isSettled || types.hasNone),
  });
  const { permission, device, isProbed, hasCamera, torch, view } = scanCamera;
  const isReady = isSettled || (isProbed && types.hasNone);
  const showsCamera = isReady && source === 'camera' && device !== undefined;

  // When one of these conditions falls away, the effect's cleanup disarms the source: the screen
  // is covered, the app leaves the foreground or the album opens. After an infrared failure it is
  // not armed again while the failure stands.
  const isArmed = isProbed && !infrared.hasInfraredFailed && isInFront && !isAlbumOpen && hasTypes;
  // What arm returns is the function that disarms, so it serves directly as the cleanup.
  useEffect(() => (isArmed ? scanSource.arm() : undefined), [scanSource, isArmed]);

  // Freeing the turns makes the code in hand count as over, so its late answer leads nowhere. The
  // torch has only a press handler here, so it is pressed only while lit.
  function beginAnew() {
    turns.free();
    if (torch.isOn) torch.onPress();
  }
  // The scanner itself learns of the new type with the update that follows the next render.
  function chooseType(type: ScanType) {
    types.choose(type);
    beginAnew();
  }
  function swapSource() {
    scanSource.swap();
    beginAnew();
  }
  // One element for two places: on the page, and inside the camera notice when that is shown.
  const back = (
    <ScannerButton label={t('back')} onPress={() => smartGoBack(navigation)} style={styles.back}>
      <BackArrowIcon />
    </ScannerButton>
  );

  // Later children lie above earlier ones, so the buttons, tabs and notices come after the camera
  // picture.
  return (
    <View style={styles.page}>
      {showsCamera && (
        <ScanView
          {...view}
          formats={isProductScan ? PRODUCT_CODE_FORMATS : ORDER_CODE_FORMATS}
          onScan={scanner.scan}
          lineWidth={1}
        />
      )}
      {isReady && source === 'infrared' && (
        <Text style={styles.infraredHint}>{t('instock_infrared_scanner_hint')}</Text>
      )}
      {isReady && (
        <ScanTips type={types.current} isAlbumOpen={isAlbumOpen} onAlbumPress={scanner.scanFromAlbum} />
      )}

      {back}
      {showsCamera && hasCamera && <TorchButton {...torch} style={styles.torch} />}
      {device && infrared.isInfraredRunning && (
        <ScannerButton
          label={
            source === 'infrared'
              ? t('scan_by_camera', 'Scan with the camera')
              : t('scan_by_infrared', 'Scan with the infrared scanner')
          }
          onPress={swapSource}
          style={[styles.source, source === 'camera' && styles.besideTorch]}
        >
          <Icon width={26} height={26} color={normalColors.white} viewBox="0 0 24 24">
            <Path d={source === 'infrared' ? CAMERA_LINES : INFRARED_LINES} />
          </Icon>
        </ScannerButton>
      )}
      {hasTypes && (
        <ScannerButton
          label={t('instock_default_scan_type')}
          onPress={() => setChoosingDefault(true)}
          style={styles.settings}
        >
          <SettingsIcon width={25} height={25} />
        </ScannerButton>
      )}
      <ScanTypeTabs types={types.offered} current={types.current} onChoose={chooseType} />

      {showsCamera && !hasCamera && (
        <CameraNotice permission={permission} screenName={SCREEN_NAME}>
          {back}
        </CameraNotice>
      )}
      {isReady && isProbed && !device && infrared.hasInfraredFailed && (
        // Without a camera there is nothing to allow.
        <CameraNotice permission={{ ...permission, hasPermission: true }} screenName={SCREEN_NAME}>
          {back}
        </CameraNotice>
      )}
      <DefaultScanTypePopup
        visible={isChoosingDefault && isFocused}
        offered={types.offered}
        defaultType={types.default}
        onClose={() => setChoosingDefault(false)}
        onConfirm={type => {
          types.setDefault(type);
          setChoosingDefault(false);
        }}
      />
      <PreCreationPopups preCreation={preCreation} isFocused={isFocused} />
    </View>
  );
}

/** The scanner's parts, which live as long as the screen. */
function useScanner(page: Omit<CodeScannerPage, 'onMismatch'> & PreCreationPage) {
  // The initializer runs once per mounted screen. The order matters: the scanner needs the turns
  // and preCreation.offer, and the scan source needs the scanner's scan.
  const [parts] = useState(() => {
    const turns = createScanTurns();
    const preCreation = createPreCreation(page);
    const scanner = createCodeScanner({ ...page, onMismatch: preCreation.offer }, turns);
    return { turns, preCreation, scanner, scanSource: createScanSource(scanner.scan) };
  });
  const { turns, preCreation, scanner, scanSource } = parts;
  // Without a dependency list this runs after each render, and before the screen is painted, so a
  // scan doesn't meet outdated props. The page carries no onMismatch, so it has to be added again
  // with each update.
  useLayoutEffect(() => {
    preCreation.update(page);
    scanner.update({ ...page, onMismatch: preCreation.offer });
  });
  // Runs once, as both parts stay the same. On leaving, the turns are freed after pre-creation has
  // closed, and answers still on their way then find their turn over.
  useEffect(() => {
    const close = preCreation.open();
    return () => {
      close();
      turns.free();
    };
  }, [preCreation, turns]);
  // React compares the snapshots by identity, so a read has to return the same value until
  // something changes. The boolean of the turns and the scanner's zustand state do so.
  return {
    ...parts,
    isBusy: useSyncExternalStore(turns.subscribe, turns.read),
    ...useSyncExternalStore(scanner.subscribe, scanner.read),
    ...useSyncExternalStore(scanSource.subscribe, scanSource.read),
  };
}

/**
 * Settings cover 10 to 48 from the right edge, being 38 wide, and the next button starts at 52.
 * The source button has that place alone under infrared; with the camera it moves 42 further, to
 * 94, and leaves it to the torch.
 */
const styles = StyleSheet.create({
  page: { flex: 1, overflow: 'hidden', backgroundColor: normalColors.ink },
  back: { top: 58, left: 12 },
  torch: { position: 'absolute', top: 58, right: 52 },
  source: { top: 59, right: 52 },
  besideTorch: { right: 94 },
  settings: { top: 59, right: 10 },
  infraredHint: {
    position: 'absolute',
    top: INFRARED_HINT_TOP,
    left: 32,
    right: 32,
    fontSize: 18,
    lineHeight: 26,
    textAlign: 'center',
    color: normalColors.white,
  },
});
