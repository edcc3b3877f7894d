/*
 * Maps the app's addresses to the components that show them, as plain data that createAppRouter
 * hands to the router. The redirects lead from "/" over "/mobile" to the cards, and from an
 * address that nothing else matches to "/page-not-found". The meta flags carry no logic here: the
 * guards in router.ts read them to decide who may enter.
 */
import type { RouteRecordRaw } from 'vue-router'
import BasicLayout from './pages/BasicLayout.vue'
import Authenticate from './sign-in/Authenticate.vue'

declare module 'vue-router' {
  // A route with neither flag, such as "/error", opens whether or not somebody is signed in.
  // Children need no flag of their own, since the router merges the meta of their parents into
  // theirs.
  interface RouteMeta {
    requiresAuth?: boolean
    requiresNoAuth?: boolean
  }
}

export const routes: RouteRecordRaw[] = [
  { path: '/', redirect: '/mobile', meta: { requiresAuth: true } },
  {
    path: '/mobile',
    component: () => import('./MainLayout.vue'),
    redirect: '/mobile/cards',
    meta: { requiresAuth: true },
    children: [
      { path: 'help', name: 'CardHelpView', component: () => import('./help/HelpPage.vue') },
      // The parameters are Base64 text, which may hold a "/".
      {
        path: 'cards/notification-recipient-details/:cardDetail(.*)?',
        name: 'NotificationRecipientDetails',
        component: () => import('./notifications/NotificationRecipientDetail.vue'),
        props: true,
      },
      {
        path: 'cards/:cardId?/:cardDetail(.*)?',
        name: 'Card',
        // "/mobile/cards/assets-list/a/b" gives the cardId "assets-list" and the cardDetail "a/b".
        // The fixed segment of the route above outranks a parameter, so
        // "notification-recipient-details" is not taken for a cardId.
        component: () => import('../screens/cards/Card.vue'),
        props: true,
      },
      {
        path: 'work-requests/:cardDetail(.*)?',
        name: 'WorkRequestDetail',
        component: () => import('./pages/RoomPage.vue'),
        props: true,
      },
      { path: 'settings', name: 'AppSettings', component: () => import('./pages/AppSettings.vue') },
    ],
  },
  // The authorization server sends browsers back to these two, after signing in and after signing out.
  { path: '/auth', component: () => import('./sign-in/Auth.vue'), meta: { requiresNoAuth: true } },
  { path: '/sign-out', component: () => import('./pages/SignedOut.vue'), meta: { requiresNoAuth: true } },
  {
    path: '/login',
    component: BasicLayout,
    meta: { requiresNoAuth: true },
    // Everybody comes through it, also those who are still signed in.
    children: [{ path: '', name: 'Login', component: Authenticate }],
  },
  {
    path: '/error',
    component: BasicLayout,
    children: [{ path: '', name: 'UnknownError', component: () => import('./pages/EmptyView.vue') }],
  },
  {
    path: '/page-not-found',
    component: BasicLayout,
    children: [{ path: '', name: 'PageNotFound', component: () => import('./pages/ViewNotFound.vue') }],
  },
  { path: '/:path(.*)*', redirect: '/page-not-found' },
]
