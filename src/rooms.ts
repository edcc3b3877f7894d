// What each room offers to the service's definitions, by name. Only screens behind the sign-in ask for it.
import './admin/components'
import './lists/components'
import './maintenance/components'
import './screens/components'
import './shell/components'
