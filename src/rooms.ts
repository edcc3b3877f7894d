import { IconSet } from 'quasar'
import iconSet from 'quasar/icon-set/svg-material-icons'

// What each room offers to the service's definitions, by name. Only screens behind the sign-in ask for it.
import './accounting/components'
import './admin/components'
import './assets/components'
import './fuel/components'
import './inventory/components'
import './lists/components'
import './maintenance/components'
import './screens/components'
import './shell/components'
import './workboards/components'

// Without it, the arrows and signs of Quasar's own controls show as words.
IconSet.set(iconSet)
