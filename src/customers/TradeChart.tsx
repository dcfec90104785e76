/*
 * Draws a customer's daily trade as a line over axes and turns touches into a zoomed or panned
 * window of days, or into a card for one day. Gesture handlers work on a ref holding the latest
 * window, and showWindow copies it into state at a limited pace, which redraws the axes and the
 * line. A touch goes through showDay, which finds the day under the finger and opens TradeTooltip.
 * New points close the card and fade the line in again.
 */
import { memo, useEffect, useRef, useState } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';
import {
  GestureDetector,
  GestureStateManager,
  usePanGesture,
  usePinchGesture,
  useSimultaneousGestures,
  useTapGesture,
} from 'react-native-gesture-handler';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { Defs, G, Line, LinearGradient, Path, Stop, Svg, Text as SvgText } from 'react-native-svg';
import { normalColors } from '#/ui/theme';
import { computeChartYRange, formatChartAxisLabel } from './computeChartYRange';
import { TradeTooltip } from './TradeTooltip';
import {
  type DayWindow,
  dayAt,
  dayX,
  labelledDays,
  linePath,
  type PlotArea,
  pannedWindow,
  plotAreaOf,
  zoomedWindow,
} from './tradeChartGeometry';
import type { TradePoint } from './tradeDays';

/** Turning the phone doesn't redraw the chart. */
const SURFACE_WIDTH = Dimensions.get('window').width;
const SURFACE_HEIGHT = 260;
/**
 * The area clips what it holds, so the lowest 40 of the surface's 260 points aren't seen.
 */
const AREA_HEIGHT = 220;
const LINE_COLOR = '#4682B4';
/**
 * Least time in milliseconds between two redraws while fingers move.
 */
const ZOOM_INTERVAL = 50;
/** A finger that has just zoomed doesn't ask for a day. */
const ZOOM_REST = 200;

/**
 * The card is placed by touchX and the vertical line by dayX, the exact place of the day, so the
 * two usually differ a little.
 */
export interface ShownDay {
  point: TradePoint;
  touchX: number;
  dayX: number;
}

/** The customer's trade day by day: pinch to zoom, drag to pan or to look at the days. */
export function TradeChart({ points }: { points: TradePoint[] }) {
  const last = points.length - 1;
  const scale = axisOf(points);
  const [shownWindow, setShownWindow] = useState<DayWindow>({ from: 0, to: last });
  const [shownDay, setShownDay] = useState<ShownDay>();
  const [isTooltipOpen, setTooltipOpen] = useState(false);
  const [drawnPoints, setDrawnPoints] = useState(points);
  // Setting state while rendering makes React start over before anything is painted, so the old
  // card is never seen over the new line. The comparison is by identity, and storing the new array
  // ends the loop.
  if (drawnPoints !== points) {
    setDrawnPoints(points);
    // It shows a figure of the last load.
    setTooltipOpen(false);
  }
  // window is the latest one reached by the fingers and may be ahead of shownWindow; start is the
  // window when the gesture began; drawnAt is the time of the last redraw. A ref, so that changing
  // them doesn't render.
  const zoom = useRef({ window: shownWindow, start: shownWindow, drawnAt: 0 });
  /** Runs while no touch counts. */
  const zoomRest = useRef<ReturnType<typeof setTimeout>>(undefined);

  // Tells whether the touch was inside the plot, not whether a card was opened. The tap handler
  // closes the card on false.
  function showDay(x: number, y: number) {
    const { plot } = scale;
    const isInside = x >= plot.left && x <= plot.right && y >= plot.top && y <= plot.bottom;
    // During the rest after a zoom nothing opens, but the touch still counts as inside.
    if (zoomRest.current || !isInside) return isInside;
    const day = dayAt(x, zoom.current.window, plot);
    const point = points[day];
    if (point) {
      setShownDay({ point, touchX: x, dayX: dayX(day, zoom.current.window, plot) });
      setTooltipOpen(true);
    }
    return true;
  }

  // Takes a new window from a gesture. The ref, the card and the rest timer are updated on each
  // call; the redraw is skipped if the last one was under 50 ms ago. With updates at 0, 20, 40 and
  // 60 ms, those at 0 and 60 are drawn. isFinal draws regardless.
  function showWindow(next: DayWindow, isFinal = false) {
    const now = Date.now();
    zoom.current.window = next;
    setTooltipOpen(false);
    clearTimeout(zoomRest.current);
    // Restarted by each update, so the rest counts from the last one. The ref must be emptied at
    // the end, because showDay takes any value in it as a rest still running.
    zoomRest.current = setTimeout(() => {
      zoomRest.current = undefined;
    }, ZOOM_REST);
    if (!isFinal && now - zoom.current.drawnAt < ZOOM_INTERVAL) return;
    zoom.current.drawnAt = now;
    setShownWindow(next);
  }

  const beginZoom = () => {
    // Scale and translation are told as totals since the gesture began, so updates are worked out
    // from this fixed window. Applying them to the latest window would count the movement
    // repeatedly.
    zoom.current.start = zoom.current.window;
  };
  const endZoom = () => {
    // The last update may have been skipped by the interval; without this the chart would stop
    // short of where the fingers left it.
    if (zoom.current.window !== shownWindow) showWindow(zoom.current.window, true);
  };

  const tap = useTapGesture({
    runOnJS: true,
    onActivate: event => {
      if (!showDay(event.x, event.y)) setTooltipOpen(false);
    },
  });
  // One finger, so that two are left to the pinch. Moving 8 points sideways starts it; moving 12
  // up or down first makes it fail and leaves the touch to the page's scrolling.
  const pan = usePanGesture({
    runOnJS: true,
    maxPointers: 1,
    activeOffsetX: [-8, 8],
    failOffsetY: [-12, 12],
    onActivate: beginZoom,
    onUpdate: event => {
      const { start } = zoom.current;
      const length = start.to - start.from;
      // With all the days in view there is nothing to pan, so the drag moves the card from day to
      // day instead.
      if (length >= last) {
        showDay(event.x, event.y);
        return;
      }
      // Turns points on the screen into days. In a plot 300 wide showing a length of 30 days,
      // dragging 100 to the right gives -10, which brings earlier days into view.
      const days = (-event.translationX / (scale.plot.right - scale.plot.left)) * length;
      showWindow(pannedWindow(start, days, last));
    },
    onDeactivate: endZoom,
  });
  const pinch = usePinchGesture({
    runOnJS: true,
    // By itself it begins after 16 points and more, but the page scrolls after 8.
    onTouchesMove: event => {
      if (event.allTouches.length > 1) GestureStateManager.activate(event.handlerTag);
    },
    onActivate: beginZoom,
    onUpdate: event => {
      const { plot } = scale;
      // Where the fingers' centre lies across the plot, from 0 at the left to 1 at the right. With
      // a plot from 40 to 340, a focalX of 100 gives 0.2. Beyond the plot it is held at the nearer
      // edge.
      const focus = Math.min(1, Math.max(0, (event.focalX - plot.left) / (plot.right - plot.left)));
      showWindow(zoomedWindow(zoom.current.start, event.scale, focus, last));
    },
    onDeactivate: endZoom,
  });
  // Simultaneous, so that recognising one gesture doesn't cancel the others.
  const touches = useSimultaneousGestures(tap, pan, pinch);

  return (
    <View style={styles.area}>
      <GestureDetector gesture={touches} touchAction="pan-y">
        <View collapsable={false} style={styles.surface}>
          <TradeAxes points={points} shown={shownWindow} scale={scale} />
          <TradeLine points={points} shown={shownWindow} scale={scale} />
        </View>
      </GestureDetector>
      <TradeTooltip
        day={shownDay}
        isOpen={isTooltipOpen}
        surfaceWidth={SURFACE_WIDTH}
        lineColor={LINE_COLOR}
      />
    </View>
  );
}

/**
 * max has to be greater than min, since valueY divides by their difference.
 */
interface Axis {
  min: number;
  max: number;
  ticks: number[];
  plot: PlotArea;
}

function axisOf(points: readonly TradePoint[]): Axis {
  // Whatever the range leaves undefined falls back to an axis from 0 to 1 with two ticks.
  const { min = 0, max = 1, interval = 1 } = computeChartYRange(points.map(point => point.value));
  // Rounded because of floating point: 0.3 / 0.1 gives slightly less than 3, and the top tick
  // would be lost.
  const count = Math.round((max - min) / interval);
  const ticks = Array.from({ length: count + 1 }, (_, at) => min + at * interval);
  return {
    min,
    max,
    ticks,
    plot: plotAreaOf(SURFACE_WIDTH, SURFACE_HEIGHT, ticks.map(formatChartAxisLabel)),
  };
}

interface LinesProps {
  points: TradePoint[];
  shown: DayWindow;
  scale: Axis;
}

/**
 * Screen y grows downwards, so the height is taken off the bottom. With an axis from 0 to 100 and
 * a plot from 20 to 220, the value 25 lands at 170.
 */
function valueY(value: number, { plot, min, max }: Axis): number {
  return plot.bottom - ((value - min) / (max - min)) * (plot.bottom - plot.top);
}

/** Redrawn by a zoom, never by a touch. */
const TradeAxes = memo(function TradeAxes({ points, shown, scale }: LinesProps) {
  const { plot, ticks } = scale;
  const yOf = (value: number) => valueY(value, scale);
  return (
    <Svg width={SURFACE_WIDTH} height={SURFACE_HEIGHT}>
      {ticks.map(tick => (
        <G key={tick}>
          <Line
            x1={plot.left}
            x2={plot.right}
            y1={yOf(tick)}
            y2={yOf(tick)}
            stroke={normalColors.hairlineSeparator}
          />
          <SvgText
            x={plot.left - 6}
            y={yOf(tick) + 3.5}
            fontSize={10}
            fill={normalColors.grayText}
            textAnchor="end"
          >
            {formatChartAxisLabel(tick)}
          </SvgText>
        </G>
      ))}
      <Line
        x1={plot.left}
        x2={plot.left}
        y1={plot.top}
        y2={plot.bottom}
        stroke={normalColors.placeholderGray}
      />
      <Line
        x1={plot.left}
        x2={plot.right}
        y1={plot.bottom}
        y2={plot.bottom}
        stroke={normalColors.placeholderGray}
      />
      {labelledDays(shown, plot).map(day => (
        <SvgText
          key={day}
          x={dayX(day, shown, plot)}
          y={plot.bottom + 16}
          fontSize={10}
          fill={normalColors.grayText}
          textAnchor="middle"
        >
          {points[day]?.label ?? ''}
        </SvgText>
      ))}
    </Svg>
  );
});

const TradeLine = memo(function TradeLine({ points, shown, scale }: LinesProps) {
  const { plot } = scale;
  const opacity = useSharedValue(0);
  const hasDrawn = useRef(false);
  const fadeStyle = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  // Depends on the points and not on the window, so new figures fade in while a zoom redraws at
  // full opacity. The first fade takes 200 ms, later ones 100.
  useEffect(() => {
    opacity.set(0);
    opacity.set(withTiming(1, { duration: hasDrawn.current ? 100 : 200, easing: Easing.linear }));
    hasDrawn.current = true;
  }, [points, opacity]);

  // Both ends of the window are included: from 10 to 12 draws three points. flatMap keeps the
  // day's index in the full array, which dayX needs and a filter before the map would lose.
  const drawn = points.flatMap(({ value }, day) =>
    day >= shown.from && day <= shown.to ? [{ x: dayX(day, shown, plot), y: valueY(value, scale) }] : [],
  );
  // Judged by all the points, not just those in the window, so the shape of the line doesn't
  // change during a zoom.
  const isSmooth = points.every(point => point.value >= 0);
  const line = linePath(drawn, isSmooth);
  // The fill is closed along the zero level and not along the plot's bottom, so negative values
  // are filled from below up to zero.
  const zero = valueY(0, scale);
  const firstX = drawn[0]?.x ?? plot.left;
  const lastX = drawn[drawn.length - 1]?.x ?? plot.left;

  return (
    <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, fadeStyle]}>
      <Svg width={SURFACE_WIDTH} height={SURFACE_HEIGHT}>
        <Defs>
          <LinearGradient id="trade" x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor={LINE_COLOR} stopOpacity={0.35} />
            <Stop offset="1" stopColor={LINE_COLOR} stopOpacity={0.05} />
          </LinearGradient>
        </Defs>
        <Path d={`${line}L${lastX} ${zero}L${firstX} ${zero}Z`} fill="url(#trade)" />
        <Path d={line} fill="none" stroke={LINE_COLOR} strokeWidth={2} strokeLinejoin="round" />
      </Svg>
    </Animated.View>
  );
});

const styles = StyleSheet.create({
  area: { width: SURFACE_WIDTH, height: AREA_HEIGHT, overflow: 'hidden' },
  surface: { width: SURFACE_WIDTH, height: SURFACE_HEIGHT },
});
