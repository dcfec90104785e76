import '@react-navigation/native';
import '@react-navigation/stack';
import '@shopify/flash-list';
import '@tanstack/react-query';
import 'axios';
import 'immer';
import { createElement } from 'react';
import { AppRegistry, Text } from 'react-native';
import 'react-native-gesture-handler';
import 'react-native-reanimated';
import 'react-native-safe-area-context';
import 'react-native-svg';
import 'zustand';

/** What the app's libraries cost by themselves: the measure for the time to its first screen. */
AppRegistry.registerComponent('OneText', () => () => createElement(Text, null, 'One text'));
AppRegistry.runApplication('OneText', { rootTag: document.getElementById('root') });
